/*
 * Shows the logo drawn for the current theme. Without a description the image gets an empty alt
 * and is hidden from assistive technology.
 */
import clsx from "clsx"
import dark from "#interface/foundation/brand/orvel-dark.svg"
import light from "#interface/foundation/brand/orvel-light.svg"
import { useThemeContext } from "#interface/foundation/theme/ThemeProvider.tsx"

/** Decorative unless described by `alt`. */
export function BrandLogo({ className, alt }: { className?: string; alt?: string }) {
  const { theme } = useThemeContext()
  return (
    <img
      className={clsx("brand-logo", className)}
      src={theme === "dark" ? dark : light}
      alt={alt ?? ""}
      aria-hidden={alt ? undefined : true}
      draggable={false}
    />
  )
}
