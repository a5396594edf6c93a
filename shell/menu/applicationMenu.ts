/*
 * Describes the application's menu as plain data, then hands it to the runtime. The description
 * depends on nothing but the choices passed in, so it can be checked for each platform without a
 * window. poserLeMenu takes those choices from the running application and keeps the default name.
 */
import type { ApplicationMenu, DesktopRuntime, MenuEntry } from "#runtime/desktopRuntime.ts"

/**
 * One object shared by all the menus, so it must not be modified in place.
 */
const SEPARATOR: MenuEntry = { separator: true }

interface MenuChoices {
  estMac: boolean
  /** The installed application offers neither reloading nor developer tools. */
  empaquete: boolean
  nom?: string
}

/**
 * Answers four menus in each case; the choices change the first one and some entries of the last
 * two. With estMac false and empaquete true, for example, they are Fichier, Édition, Affichage
 * without reloading, and Fenêtre ending with Fermer.
 */
export function modeleDuMenu({ estMac, empaquete, nom = "Orvel" }: MenuChoices): ApplicationMenu {
  const application = {
    label: nom,
    entries: [
      { role: "about", label: `À propos de ${nom}` },
      SEPARATOR,
      { role: "hide", label: `Masquer ${nom}` },
      { role: "hideOthers", label: "Masquer les autres" },
      { role: "unhide", label: "Tout afficher" },
      SEPARATOR,
      { role: "quit", label: `Quitter ${nom}` },
    ],
  }
  // Takes the place of the application menu outside macOS, where quitting would otherwise have no
  // entry.
  const file = { label: "Fichier", entries: [{ role: "quit", label: "Quitter" }] }
  const edit = {
    label: "Édition",
    entries: [
      { role: "undo", label: "Annuler" },
      { role: "redo", label: "Rétablir" },
      SEPARATOR,
      { role: "cut", label: "Couper" },
      { role: "copy", label: "Copier" },
      { role: "paste", label: "Coller" },
      { role: "selectAll", label: "Tout sélectionner" },
    ],
  }
  // The second separator belongs to the development entries, so an installed application's menu
  // doesn't end on a bare line.
  const view = {
    label: "Affichage",
    entries: [
      { role: "resetZoom", label: "Taille réelle" },
      { role: "zoomIn", label: "Agrandir" },
      { role: "zoomOut", label: "Réduire" },
      SEPARATOR,
      { role: "togglefullscreen", label: "Plein écran" },
      ...(empaquete
        ? []
        : [
            SEPARATOR,
            { role: "reload", label: "Recharger" },
            { role: "toggleDevTools", label: "Outils de développement" },
          ]),
    ],
  }
  const window = {
    label: "Fenêtre",
    entries: [
      { role: "minimize", label: "Réduire la fenêtre" },
      ...(estMac
        ? [
            { role: "zoom", label: "Agrandir la fenêtre" },
            SEPARATOR,
            { role: "front", label: "Tout ramener au premier plan" },
          ]
        : [{ role: "close", label: "Fermer" }]),
    ],
  }
  // The order counts: macOS shows the first menu as the application's own.
  return { menus: [estMac ? application : file, edit, view, window] }
}

/** Answers whether the menu is in place; otherwise the platform keeps its own. */
export function poserLeMenu(runtime: DesktopRuntime): boolean {
  // Covers the reading of the platform as well as the setting of the menu: a failure in either is
  // logged and answered with false, not thrown.
  try {
    const { platform, packaged } = runtime.application
    runtime.setMenu(modeleDuMenu({ estMac: platform === "darwin", empaquete: packaged }))
    return true
  } catch (error) {
    console.error("[main] menu non posé:", error)
    return false
  }
}
