/**
 * Posts a message and answers its stream. A text content type spares the browser's preliminary request to the loopback
 * service.
 */
export function postStreamRequest(
  url: string,
  { headers, body, signal }: { headers?: HeadersInit; body: BodyInit; signal?: AbortSignal },
): Promise<Response> {
  const withType = new Headers(headers)
  withType.set("content-type", "text/plain")
  const separator = url.includes("?") ? "&" : "?"
  return fetch(`${url}${separator}stream=1`, { method: "POST", headers: withType, body, signal })
}
