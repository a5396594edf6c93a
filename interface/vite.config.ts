import react from "@vitejs/plugin-react"
import { defineConfig } from "vite"

const here = (path: string) => new URL(path, import.meta.url).pathname

/** The pages, read from the disk by the desktop windows and served by a host in the web mode. */
export default defineConfig({
  root: here("."),
  base: "./",
  // Settings of the deployment; only those that the code names enter the pages.
  envPrefix: "ORVEL_",
  plugins: [react()],
  build: {
    outDir: here("../build/interface"),
    emptyOutDir: true,
    modulePreload: { polyfill: false },
    rolldownOptions: {
      input: { index: here("index.html"), sw: here("foundation/boot/serviceWorker.ts") },
      output: {
        // The worker governs what lies beside it, under a name that lasts.
        entryFileNames: ({ name }) => (name === "sw" ? "sw.js" : "assets/[name]-[hash].js"),
      },
    },
  },
})
