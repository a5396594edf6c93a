export function isProcessAlive(pid: number): boolean {
  try {
    process.kill(pid, 0)
    return true
  } catch (error) {
    // A process of someone else's refuses the question.
    return (error as NodeJS.ErrnoException).code === "EPERM"
  }
}
