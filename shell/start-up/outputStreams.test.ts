/*
 * Runs guardOutputStreams in a child process and closes the pipes that it logs to, so that its
 * writes fail for real.
 */
import { spawn } from "node:child_process"
import { once } from "node:events"
import { expect, it } from "vitest"

it("goes on logging after the terminal that read it has gone", async () => {
  const module = new URL("./outputStreams.ts", import.meta.url).href
  const program = `
    const { guardOutputStreams } = await import(${JSON.stringify(module)})
    guardOutputStreams(process)
    let lines = 0
    const timer = setInterval(() => {
      console.log("ligne")
      console.error("ligne")
      if (++lines === 20) clearInterval(timer)
    }, 5)`
  const child = spawn(process.execPath, ["--input-type=module", "-e", program], { stdio: "pipe" })
  // The child logs 20 rounds, 5 ms apart, and loses its readers after the first output.
  child.stdout.once("data", () => {
    child.stdout.destroy()
    child.stderr.destroy()
  })
  const [code] = await once(child, "exit")
  // An unhandled stream error would end the child with another code.
  expect(code).toBe(0)
})
