import react from "@vitejs/plugin-react"
import { defineConfig } from "vitest/config"

// Two suites: "unit" beside the code, run in parallel; "application" drives real windows, one file after the other.
export default defineConfig({
  plugins: [react()],
  test: {
    css: { include: [/\?raw$/] },
    setupFiles: "tests/harness/busyMachine.ts",
    expect: { poll: { timeout: 30_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: "unit",
          include: ["{common,runtime,shell,packages,backend,interface,tools}/**/*.test.{ts,tsx}"],
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
      {
        extends: true,
        test: {
          name: "application",
          include: ["tests/**/*.test.ts"],
          fileParallelism: false,
          testTimeout: 180_000,
          hookTimeout: 180_000,
        },
      },
    ],
  },
})
