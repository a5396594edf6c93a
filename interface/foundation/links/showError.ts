/** Short messages over the page, where no screen has a place for them. They are fetched for it: few ever see one. */
async function show(tone: "error" | "warning" | "success" | "info", text: string): Promise<void> {
  const { default: message } = await import("antd/es/message")
  message[tone](text)
}

export const showError = (text: string) => show("error", text)
export const showWarning = (text: string) => show("warning", text)
export const showSuccess = (text: string) => show("success", text)
export const showInfo = (text: string) => show("info", text)
