// @vitest-environment happy-dom
import { expect, test } from "vitest"
import type { Permission } from "#common/rights/rights.ts"
import { applyReadOnly, type ControlRights } from "./applyReadOnly.ts"
import {
  ARCHIVED_REASON,
  controlLabel,
  missingPermissionReason,
  READ_ONLY_REASON,
} from "./readOnlyControls.ts"

/**
 * Neither read-only nor short of a permission; the other rights below each change one thing in it.
 */
const EVERYTHING: ControlRights = { lectureSeule: false, archive: false, peut: () => true }
const READING: ControlRights = { ...EVERYTHING, lectureSeule: true }
const without = (permission: Permission): ControlRights => ({
  ...EVERYTHING,
  peut: (asked) => asked !== permission,
})

/** The reason why the element marked `x`, or the only one, is switched off; empty when it is not. */
function reasonFor(html: string, rights: ControlRights): string {
  // Replacing the body gives each case fresh elements, with nothing left from an earlier pass.
  document.body.innerHTML = html
  applyReadOnly(document.body, rights)
  const control = document.querySelector("[x]") ?? document.body.firstElementChild!
  // No case passed here starts out disabled, so the attribute and the mark must come and go
  // together.
  expect(control.hasAttribute("disabled")).toBe(control.hasAttribute("data-lecture-desactive"))
  return control.getAttribute("data-lecture-motif") ?? ""
}

// A label reads only if it begins with a listed gesture that ends there: « Détaillé » and « Voirie
// » go on with a letter, while the comma after « Mois » ends the word. « Tout » counts only with a
// listed verb, so « Tout supprimer » is refused. An empty label matches nothing and is switched
// off.
test.each([
  ["Télécharger le PDF", true],
  ["× Fermer", true],
  ["Tout  déplier", true],
  ["Aujourd’hui", true],
  ["DÉTAIL", true],
  ["Détaillé", false],
  ["Aperçus", false],
  ["Mois, semaine", true],
  ["Voirie", false],
  ["Journal", false],
  ["Tout supprimer", false],
  ["Ajouter", false],
  ["", false],
])("a button « %s » only reads: %s", (label, onlyReads) => {
  expect(reasonFor(`<button>${label}</button>`, READING)).toBe(onlyReads ? "" : READ_ONLY_REASON)
})

// Some patterns hold only at the start of a label and others anywhere: « Confirmer : supprimer ce
// projet » is recognised by its middle. Both the straight and the curly apostrophe are accepted.
test.each<[string, Permission]>([
  ["Diffuser le CR", "DIFFUSER"],
  ["Envoyer le crédit", "DIFFUSER"],
  ["Envoyer par courriel", "DIFFUSER"],
  ["Demander une signature électronique", "LANCER_SIGNATURE"],
  ["Marquer comme signée", "VALIDER_FINANCIER"],
  ["Valider l’avenant n°3", "VALIDER_FINANCIER"],
  ["Confirmer : supprimer ce projet", "SUPPRIMER_CHANTIER"],
  ["Archiver l’opération", "SUPPRIMER_CHANTIER"],
])("« %s » needs %s, in a module that one may edit too", (label, permission) => {
  // These rights are not read-only, so only the missing permission can switch the button off.
  expect(reasonFor(`<button>${label}</button>`, without(permission))).toBe(
    missingPermissionReason(permission),
  )
  expect(reasonFor(`<button>${label}</button>`, EVERYTHING)).toBe("")
})

// Each row sets one rule against another. « Valider » needs a permission only when followed by
// what is validated. The mark VALIDER_FINANCIER is held, so the label asking for DIFFUSER is not
// consulted. « Trimestre » is no sort, because `tri` must stand as a whole word. `data-edition`
// wins over both a usable zone and a field name that seems only to choose what is shown.
test.each([
  ["a plain confirmation needs nothing", "<button>Valider</button>", without("VALIDER_FINANCIER"), ""],
  [
    "a mark around a control outweighs its label",
    '<div data-permission="VALIDER_FINANCIER"><button x>Diffuser le CR</button></div>',
    without("DIFFUSER"),
    "",
  ],
  ["an icon is read by its title", '<button title="Exporter"></button>', READING, ""],
  ["a search", '<input type="search">', READING, ""],
  ["the project", '<select aria-label=" Projet "></select>', READING, ""],
  ["a period", '<input placeholder="PÉRIODE">', READING, ""],
  ["a sort", '<select name="tri"></select>', READING, ""],
  ["a field whose name only begins so", '<input aria-label="Trimestre">', READING, READ_ONLY_REASON],
  ["a note", '<textarea aria-label="Note"></textarea>', READING, READ_ONLY_REASON],
  ["a tab", "<nav><button x>Avenants</button></nav>", READING, ""],
  ["a reading window", '<div data-lecture-ok="consultation"><input x></div>', READING, ""],
  [
    "what edits, in a usable zone too",
    "<div data-lecture-ok><p data-edition><button x>Voir</button></p></div>",
    READING,
    READ_ONLY_REASON,
  ],
  [
    "a field whose name misleads",
    '<p data-edition><input x aria-label="Opération de coulage"></p>',
    READING,
    READ_ONLY_REASON,
  ],
  ["an archived project", "<button>Ajouter</button>", { ...READING, archive: true }, ARCHIVED_REASON],
])("%s", (_case, html, rights, reason) => {
  expect(reasonFor(html, rights)).toBe(reason)
})

// The three buttons differ in what the screen had set: nothing, a disabled state, a title of its
// own.
test("what is given back is as its screen left it", () => {
  const html =
    '<button>Ajouter</button><button disabled="">Ajouter</button><button title="Une note de plus">Ajouter</button>'
  document.body.innerHTML = html
  applyReadOnly(document.body, READING)
  // The second pass changes the reason on controls already switched off, and must not take the
  // first reason for a title set by the screen.
  applyReadOnly(document.body, { ...READING, archive: true })
  expect([...document.querySelectorAll("button")].map((button) => button.title)).toEqual([
    ARCHIVED_REASON,
    ARCHIVED_REASON,
    "Une note de plus",
  ])
  applyReadOnly(document.body, EVERYTHING)
  // Comparing the whole markup also proves that no mark is left behind and that the second button
  // is still disabled.
  expect(document.body.innerHTML).toBe(html)
})

// An icon button is named by its title, so a reason written there could be read as its label on
// the next pass and change the judgement.
test("a reason given as a title is no label", () => {
  document.body.innerHTML = "<button></button>"
  applyReadOnly(document.body, READING)
  expect(controlLabel(document.querySelector("button")!)).toBe("")
})
