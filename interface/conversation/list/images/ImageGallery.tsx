/*
 * Shows a set of page images in the preview of antd, with its own row of buttons. It keeps the
 * current image and whether it is open; the parent only gives the starting image and removes the
 * gallery once it has closed.
 */
import { Image } from "antd"
import { RotateCcw, RotateCw, Scan, ZoomIn, ZoomOut } from "lucide-react"
import { useState } from "react"

interface ImageGalleryProps {
  images: readonly HTMLImageElement[]
  first: number
  close(): void
}

/** Images over the whole window, one at a time. */
export default function ImageGallery({ images, first, close }: ImageGalleryProps) {
  // `first` counts only at mounting; afterwards the reader's moves decide.
  const [current, setCurrent] = useState(first)
  const [isOpen, setOpen] = useState(true)
  return (
    <Image.PreviewGroup
      items={images.map(({ src, alt }) => ({ src, alt }))}
      preview={{
        open: isOpen,
        current,
        onChange: setCurrent,
        onOpenChange: setOpen,
        // Closing has two steps: `isOpen` turns false while the gallery is still mounted, and
        // `close` is called only when the preview has finished closing, so its animation isn't cut
        // short.
        afterOpenChange: (isStillOpen) => isStillOpen || close(),
        actionsRender: (_, { actions }) => (
          <div className="gallery-actions">
            {[
              { title: "Agrandir", Icon: ZoomIn, act: actions.onZoomIn },
              { title: "Réduire", Icon: ZoomOut, act: actions.onZoomOut },
              { title: "Taille réelle", Icon: Scan, act: actions.onReset },
              { title: "Tourner à gauche", Icon: RotateCcw, act: actions.onRotateLeft },
              { title: "Tourner à droite", Icon: RotateCw, act: actions.onRotateRight },
            ].map(({ title, Icon, act }) => (
              <button key={title} type="button" title={title} aria-label={title} onClick={act}>
                <Icon size={18} aria-hidden />
              </button>
            ))}
          </div>
        ),
      }}
    />
  )
}
