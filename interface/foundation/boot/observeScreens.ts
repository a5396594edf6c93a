import { authFetch } from "../access/authFetch.ts"
import { backendBaseUrl } from "../access/backendBaseUrl.ts"
import { hostedAuthModule } from "../access/hostedAuth.ts"
import { startScreenObservation } from "../observation/startScreenObservation.ts"

export function observeScreens(): void {
  startScreenObservation(window, {
    async envoyer(evenements) {
      // Sent from the sign-in page, it would announce there once more that the session has expired.
      if (hostedAuthModule.isHostedAuthConfigured() && !(await hostedAuthModule.accessTokenOrNull()))
        throw new Error("observation sans session")
      const response = await authFetch(`${backendBaseUrl}/api/observation`, {
        method: "POST",
        headers: { "content-type": "application/json" },
        body: JSON.stringify({ evenements }),
        // The last batch leaves as the page closes.
        keepalive: true,
      })
      if (!response.ok) throw new Error("observation refusée")
    },
    surChangement(changed) {
      const observer = new MutationObserver(changed)
      observer.observe(document.body, { childList: true, subtree: true, characterData: true })
      return () => observer.disconnect()
    },
    maintenant: () => performance.now(),
  })
}
