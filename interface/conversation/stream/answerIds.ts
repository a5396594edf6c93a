/** The pieces of an answer are named after it, so that a live answer and a stored one fall on the same rows. */
export function toolGroupId(messageId: string): string {
  return `${messageId}:tools`
}

export function toolCallId(messageId: string, callId: string): string {
  return `${messageId}:tool:${callId}`
}

export function noticeMessageId(messageId: string, n: number): string {
  return `${messageId}:notice:${n}`
}
