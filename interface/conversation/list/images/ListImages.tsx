/*
 * Turns a press on an image inside into a gallery of all the loaded images around it, opened at
 * the pressed one. The gallery's code is fetched at the first opening.
 */
import { lazy, Suspense, useState, type MouseEvent, type ReactNode } from "react"
import { imagesIn, pressedImage } from "./imagesIn.ts"

const ImageGallery = lazy(() => import("./ImageGallery.tsx"))

/** Opens the images that stand inside as one gallery, whichever part of a message they belong to. */
export function ListImages({ className, children }: { className: string; children: ReactNode }) {
  const [gallery, setGallery] = useState<{ images: HTMLImageElement[]; first: number }>()
  const open = (event: MouseEvent<HTMLElement>) => {
    const image = pressedImage(event.nativeEvent)
    if (!image) return
    // Caught on the way down, the press never reaches the handlers of the image itself; other
    // presses go through untouched.
    event.stopPropagation()
    const images = imagesIn(event.currentTarget)
    setGallery({ images, first: images.indexOf(image) })
  }
  return (
    <div className={className} onClickCapture={open}>
      {children}
      {gallery && (
        <Suspense>
          <ImageGallery {...gallery} close={() => setGallery(undefined)} />
        </Suspense>
      )}
    </div>
  )
}
