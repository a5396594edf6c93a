/*
 * Holds a reading in its waiting state and lets another switch between failure and success, so
 * that each face of Loaded can be looked at for as long as needed.
 */
import { useState } from "react"
import { Loaded } from "../../loading/Loaded.tsx"
import { useReading } from "../../loading/useReading.ts"

export function LoadingExample() {
  const [works, setWorks] = useState(false)
  // The promise never settles, which keeps this card waiting.
  const waiting = useReading("attente", () => new Promise<string>(() => undefined))
  // The button changes the key, and the key decides the outcome: "panne" throws, "repare" returns
  // the text.
  const failing = useReading(works ? "repare" : "panne", async (key) => {
    // The same type and message as Chromium's fetch gives when the network fails.
    if (key === "panne") throw new TypeError("Failed to fetch")
    return "Trois comptes rendus, dont un à relire."
  })
  return (
    <div className="inner">
      <section className="card">
        <h2 className="card-t">En cours</h2>
        <Loaded
          reading={waiting}
          action="charger les comptes rendus"
          attente="Chargement des comptes rendus…"
        >
          {(text) => <p>{text}</p>}
        </Loaded>
      </section>
      <section className="card">
        <h2 className="card-t">
          Échec
          <button type="button" className="btn sm" onClick={() => setWorks(!works)}>
            {works ? "Couper la connexion" : "Rétablir la connexion"}
          </button>
        </h2>
        <Loaded reading={failing} action="charger les comptes rendus">
          {(text) => <p>{text}</p>}
        </Loaded>
      </section>
    </div>
  )
}
