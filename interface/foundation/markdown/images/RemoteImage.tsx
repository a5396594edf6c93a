import { ImageDown } from "lucide-react"
import { useState, type MouseEvent } from "react"

/**
 * An image of another host, read when the user asks for it: reading it would tell that host who opened the text, and
 * when, with whatever the address was made to carry.
 */
export function RemoteImage({ src, alt }: { src: string; alt: string }) {
  const [isShown, setShown] = useState(false)
  if (isShown) return <img src={src} alt={alt} referrerPolicy="no-referrer" />
  const show = (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
    setShown(true)
  }
  return (
    <button type="button" className="image-remote" title={src} onClick={show}>
      <ImageDown size={16} aria-hidden />
      {alt || URL.parse(src)?.host}
    </button>
  )
}
