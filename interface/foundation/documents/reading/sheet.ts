export interface Sheet {
  name: string
  /** Without the blank ones, nor the blank ends; one more than is shown tells that there are others. */
  rows: string[][]
}

export const SHOWN_ROWS = 500
export const SHOWN_COLUMNS = 200
