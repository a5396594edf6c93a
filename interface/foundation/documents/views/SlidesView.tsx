/*
 * Lays out the texts of slides one under another, numbered from 1, with the first text of each as
 * its title. An empty list gives a message instead, and a slide without text keeps its place and
 * number.
 */
import { PreviewMessage } from "./PreviewMessage.tsx"

export function SlidesView({ slides }: { slides: string[][] }) {
  if (slides.length === 0) return <PreviewMessage>Aucune diapositive lisible.</PreviewMessage>
  return (
    <div className="bfp-slides">
      {slides.map((texts, slide) => (
        <section key={slide} className="bfp-slide">
          <div className="bfp-slide-num">Diapositive {slide + 1}</div>
          {texts.map((text, index) => (
            <p key={index} className={index === 0 ? "bfp-slide-title" : undefined}>
              {text}
            </p>
          ))}
          {texts.length === 0 && <p className="bfp-slide-empty">(aucun texte)</p>}
        </section>
      ))}
    </div>
  )
}
