// @vitest-environment happy-dom
import i18next from "i18next"
import { beforeEach, expect, test, vi } from "vitest"
import { ConfigStorage } from "../foundation/access/configStorage.ts"
import { ipcBridge } from "../foundation/bridge/ipcBridge.ts"
import { installSystemSettingsProviders } from "../foundation/bridge/providers/systemSettingsProviders.ts"
import { changeLanguage, startLanguage } from "./language.ts"
// Read before the tests: on a busy machine, a dictionary takes longer than a test waits for it.
import "./english/dictionary.ts"
import "./french/dictionary.ts"

const translate = i18next.t as unknown as (key: string, values?: object | string) => string
const stored = async () => [localStorage.getItem("i18nextLng"), await ConfigStorage.get("language")]

installSystemSettingsProviders()
beforeEach(() => {
  localStorage.clear()
  startLanguage()
})

test.each([
  ["common.tray.showWindow", undefined, "Afficher Orvel"],
  ["messages.export.menuTitle", undefined, "Exporter la conversation"],
  ["conversation.commandQueue.files", { count: 1 }, "1 fichiers"],
  ["conversation.workspace.search.empty", undefined, "Le résultat de recherche est vide"],
  ["settings.account.signedInAs", { username: "<Réa & Fils>" }, "Connecté en tant que <Réa & Fils>"],
  ["email.connectSuccess", { provider: "Gmail" }, "Compte Gmail {{address}} connecté."],
  ["common.back", "Back to Chat", "Retour à la discussion"],
  ["messages.confirmation.other", "Autre…", "Autre…"],
  ["common.fileAttach.uploading", { defaultValue: "{{count}} file(s)", count: 2 }, "2 file(s)"],
  ["common.nothing", undefined, "common.nothing"],
])("%s with %j reads « %s »", (key, values, text) => {
  expect(translate(key, values)).toBe(text)
})

test("a text that no screen shows comes when it is asked for", async () => {
  await vi.waitFor(() => expect(translate("cron.message.badge")).toBe("Planifiée"))
  expect(translate("cron.message")).toBe("Message")
  expect(translate("settings.webui.port")).toBe("Port")
  expect(translate("common.cancel")).toBe("Annuler")
})

test("the page turns to English and back, keeps the choice, and starts in French all the same", async () => {
  await changeLanguage("en-US")
  expect(translate("login.pageTitle")).toBe("Orvel - Sign In")
  expect(document.documentElement.lang).toBe("en-US")
  expect(await stored()).toEqual(["en-US", "en-US"])

  startLanguage()
  expect(translate("login.pageTitle")).toBe("Orvel - Connexion")
  expect(document.documentElement.lang).toBe("fr-FR")
  expect(await stored()).toEqual(["fr-FR", "en-US"])

  await changeLanguage("en-US")
  await changeLanguage("fr-FR")
  expect(translate("login.pageTitle")).toBe("Orvel - Connexion")
})

test("of two languages chosen in a row the second one stays", async () => {
  await Promise.all([changeLanguage("en-US"), changeLanguage("fr-FR")])
  expect(i18next.language).toBe("fr-FR")
  expect(await stored()).toEqual(["fr-FR", "fr-FR"])
})

test("a language announced by the host is followed", async () => {
  ipcBridge.systemSettings.languageChanged.emit({ language: "en-US" })
  await vi.waitFor(() => expect(translate("common.cancel")).toBe("Cancel"))
  expect(await stored()).toEqual(["en-US", undefined])
})
