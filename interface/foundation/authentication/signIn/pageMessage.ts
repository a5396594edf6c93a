/** What a sign-in page says, one thing at a time. */
export interface PageMessage {
  type: "success" | "error"
  text: string
  /** The field or panel it is about; without one it stands above the page's main button. */
  at?: string
}

export const failure = (text: string, at?: string): PageMessage => ({ type: "error", text, at })
export const success = (text: string, at?: string): PageMessage => ({ type: "success", text, at })
