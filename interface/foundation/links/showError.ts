/** Tells of a failure where no screen has a place for it. The toasts are fetched for it: few ever see one. */
export async function showError(text: string): Promise<void> {
  const { default: message } = await import("antd/es/message")
  message.error(text)
}

export async function showWarning(text: string): Promise<void> {
  const { default: message } = await import("antd/es/message")
  message.warning(text)
}
