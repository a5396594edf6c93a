/*
 * Sends one file to the local service as a form and resolves to the path that the service answers.
 * `uploadFile` wraps the request in a promise and leaves the reading of the answer to
 * `storedPath`, which turns every unusable answer into an error. `uploadTracked` runs the same
 * upload while feeding its percentages to the shared progress store, and takes it out of there
 * however it ends.
 */
import { authHeaders } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { parseJsonObject, asPlainObject } from "../stream/plainRecords.ts"
import { trackUpload } from "./uploadProgress.ts"

export const FILE_TOO_LARGE = "FILE_TOO_LARGE"

/** Hands the local service a file that has no place on the disk, and answers the path it got there. */
export async function uploadFile(
  file: File,
  conversationId: string,
  onProgress?: (percent: number) => void,
): Promise<string> {
  const form = new FormData()
  form.append("file", file)
  if (conversationId) form.append("conversationId", conversationId)
  // Awaited before the request exists, so a failure here rejects without anything having been
  // sent.
  const headers = await authHeaders()
  const { promise, resolve, reject } = Promise.withResolvers<string>()
  // Only this kind of request tells how far it has come.
  const request = new XMLHttpRequest()
  // Without a computable length there is no percentage to tell, and the last one stands.
  request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
    if (lengthComputable) onProgress?.(Math.round((loaded / total) * 100))
  }
  // Runs for any HTTP status, a refusal included, so the status is checked in `storedPath`. What
  // that throws must be caught here, or the promise would stay pending.
  request.onload = () => {
    try {
      resolve(storedPath(request))
    } catch (error) {
      reject(error)
    }
  }
  request.onerror = () => reject(new Error("Upload failed: network error"))
  request.onabort = () => reject(new Error("Upload aborted"))
  request.open("POST", `${backendBaseUrl}/api/upload`)
  // Headers can be set only between `open` and `send`.
  for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
  request.send(form)
  return promise
}

function storedPath({ status, statusText, responseText }: XMLHttpRequest): string {
  // This fixed message is what callers compare with to stop the whole gesture, so 413 is tested
  // before the general range.
  if (status === 413) throw new Error(FILE_TOO_LARGE)
  if (status < 200 || status > 299) throw new Error(`Upload failed: ${status} ${statusText}`)
  const answer = parseJsonObject(responseText)
  if (!answer) throw new Error("Upload failed: invalid server response")
  // An answer without a `success` field is accepted; only an explicit `false` discards its path.
  const path = answer.success === false ? undefined : asPlainObject(answer.data)?.path
  if (typeof path !== "string") throw new Error("Upload failed: server returned unsuccessful response")
  return path
}

/** The same, counted among the uploads that the boxes show. */
export async function uploadTracked(file: File, conversationId: string): Promise<string> {
  const { onProgress, finish } = trackUpload(file.size)
  try {
    return await uploadFile(file, conversationId, onProgress)
  } finally {
    // Runs after a failure too; otherwise the entry would stay in the store and be counted as
    // active for good.
    finish()
  }
}
