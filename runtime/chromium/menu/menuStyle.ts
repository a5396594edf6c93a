/** The look of the drawn menu: the system's own colours and typeface, light or dark as the system is. */
export const MENU_STYLE = `
  :host { color-scheme: light dark }
  nav {
    display: flex; height: 30px; padding: 0 4px; align-items: stretch;
    font: 13px/1 system-ui, "Segoe UI", sans-serif; cursor: default; user-select: none;
    color: light-dark(#1b1b1f, #ececf0); background: light-dark(#f7f7f9, #26262b);
    box-shadow: 0 1px 0 light-dark(#d9d9de, #3a3a41), 0 4px 14px rgb(0 0 0 / 0.18);
  }
  nav > div { position: relative }
  button {
    all: unset; box-sizing: border-box; display: flex; align-items: center; border-radius: 4px; white-space: nowrap;
  }
  nav > div > button { height: 24px; margin: 3px 0; padding: 0 10px }
  .marked > button, button.marked { background: light-dark(#dfe3ee, #3d4252) }
  [role="menu"] {
    position: absolute; top: 30px; left: 0; min-width: 230px; padding: 4px; border-radius: 6px;
    background: light-dark(#fff, #2c2c32); border: 1px solid light-dark(#d0d0d6, #44444c);
    box-shadow: 0 8px 24px rgb(0 0 0 / 0.25);
  }
  [role="menu"] > button { width: 100%; height: 28px; padding: 0 10px; justify-content: space-between; gap: 32px }
  kbd { font: inherit; opacity: 0.6 }
  hr { margin: 4px 8px; border: 0; border-top: 1px solid light-dark(#e2e2e7, #44444c) }
`
