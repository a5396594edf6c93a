/*
 * Runs the server as a child process and interrupts a long answer in two ways: the page leaves the
 * stream, or the process is killed. Each test then reads the conversation over HTTP and expects an
 * aborted answer that keeps its text. Folder and port are chosen once per test, so a second
 * `start` finds what the first process stored.
 */
import { type ChildProcess, spawn } from "node:child_process"
import { once } from "node:events"
import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, onTestFinished, test, vi } from "vitest"
import { freePort } from "#shell/testing/layOutBuild.ts"

/** The real server, which answers every message with a minute of text. */
async function startServer() {
  const folder = mkdtempSync(join(tmpdir(), "orvel-answers-"))
  // Registered before the kill of the server, so it runs after it: vitest calls these hooks in
  // reverse order.
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  const port = await freePort()
  const environment = { PORT: String(port), ORVEL_BOITE_NOIRE: folder, ORVEL_SHELL_SECRET: "secret" }
  // Without a body the method is undefined, and `fetch` makes a GET.
  const call = async (path: string, body?: object, signal?: AbortSignal) =>
    fetch(`http://127.0.0.1:${port}${path}`, {
      method: body && "POST",
      headers: { "x-orvel-shell": "secret" },
      body: body && JSON.stringify(body),
      signal,
    })
  const start = async (): Promise<ChildProcess> => {
    const child = spawn(process.execPath, [join(import.meta.dirname, "../server.ts")], {
      env: { ...process.env, ...environment, ORVEL_AGENT_SCENARIO: "long" },
    })
    onTestFinished(() => void child.kill("SIGKILL"))
    // `fetch` rejects until the server listens, which makes this try again.
    await vi.waitFor(() => call("/api/health"), { interval: 20 })
    return child
  }
  // The project comes first, because a conversation is refused while none exists. The reader is
  // returned with the stream still open.
  const ask = async (signal?: AbortSignal) => {
    await call("/api/moex/projects", { name: "Halle" })
    await call("/api/moex/conversations/ensure", { conversationId: "c", title: "Brisal" })
    const response = await call(
      "/api/moex/messages?stream=1",
      { conversationId: "c", message: "Analyse" },
      signal,
    )
    return response.body!.pipeThrough(new TextDecoderStream()).getReader()
  }
  // The user's message is at 0 and the answer at 1.
  const readAnswer = async () => (await (await call("/api/moex/conversations/c")).json()).messages[1]
  return { start, ask, readAnswer }
}

test("an answer that the page leaves is stopped, and keeps what was written", async () => {
  const { start, ask, readAnswer } = await startServer()
  await start()
  const left = new AbortController()
  const reader = await ask(left.signal)
  let seen = ""
  // Counts the raw stream, event syntax included, so the answer itself is shorter than 2,000
  // characters.
  while (seen.length < 2_000) seen += (await reader.read()).value
  left.abort()
  await vi.waitFor(async () => expect(await readAnswer()).toMatchObject({ mode: "aborted", aborted: true }))
  const stopped = await readAnswer()
  expect(stopped.contentText).toContain("Les relevés d’étanchéité montent")
  expect(stopped.contentJson.avertissements).toMatchObject([{ message: expect.stringContaining("arrêté") }])
  // The notice is added on reading and not stored, so a second reading must not show it twice.
  // Equal texts also show that nothing is written any more.
  expect(await readAnswer()).toEqual(stopped)
})

test("after a kill in the middle of an answer, the conversation opens with what was written", async () => {
  const { start, ask, readAnswer } = await startServer()
  const server = await start()
  const reader = await ask()
  // Keeps the stream flowing. The kill breaks the connection, and without the `catch` that
  // rejection would be unhandled.
  void (async () => {
    while (!(await reader.read()).done);
  })().catch(() => {})
  // The text reaches the storage only at the first periodic save, so it is empty for a while.
  await vi.waitFor(async () => expect((await readAnswer()).contentText).not.toBe(""))
  expect(await readAnswer()).toMatchObject({ mode: "streaming", aborted: false })
  server.kill("SIGKILL")
  // The next server takes the same port and folder, so this one must be gone first.
  await once(server, "exit")

  await start()
  // The record may still say "streaming", but the new process has no job for it, so it reads as
  // aborted.
  const answer = await readAnswer()
  expect(answer).toMatchObject({ mode: "aborted", aborted: true })
  expect(answer.contentText).toContain("Les relevés d’étanchéité")
})
