type OutputStreams = Pick<NodeJS.Process, "stdout" | "stderr">

const READER_IS_GONE = ["EPIPE", "ERR_STREAM_DESTROYED"]

/** Keeps a log line from ending the process when the terminal or launcher that read it has gone. */
export function guardOutputStreams({ stdout, stderr }: OutputStreams): void {
  let reported = false
  for (const stream of [stdout, stderr]) {
    stream.on("error", (error: NodeJS.ErrnoException) => {
      if (reported || READER_IS_GONE.includes(error.code ?? "")) return
      reported = true
      try {
        stderr.write(`[orvel] erreur de flux de sortie : ${error.code}\n`)
      } catch {
        // Nobody is left to read it.
      }
    })
  }
}
