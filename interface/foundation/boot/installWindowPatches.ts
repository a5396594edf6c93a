import {
  installBenignErrorSuppressors,
  installConsoleErrorFilter,
  installErrorListenerFilter,
  installSafeResizeObserver,
} from "./windowPatches.ts"

// Imported first by the entry module: the libraries evaluated after it take the window as they find it.
installErrorListenerFilter()
installSafeResizeObserver()
installBenignErrorSuppressors()
installConsoleErrorFilter()
