/** Whether the page shows dark; a theme that says neither follows the system. */
export function isDarkTheme(): boolean {
  if (typeof document === "undefined") return false
  const theme = document.documentElement.getAttribute("data-theme")
  if (theme === "dark" || theme === "light") return theme === "dark"
  return window.matchMedia("(prefers-color-scheme: dark)").matches
}
