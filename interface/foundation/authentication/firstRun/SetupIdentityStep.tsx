/*
 * Asks for the details that go under the user's letters, as the optional last step of the setup.
 * It loads the stored profile and firm, lets the user edit them, and saves what is filled in
 * before moving on. The status decides what is shown: fields appear only after a successful read,
 * and saving is blocked until then. Skipping works in each status, so an unreachable service does
 * not hold up the setup.
 */
import { Button } from "antd"
import { useEffect, useState, type FormEvent } from "react"
import type { IdentityFieldName } from "#interface/settings/identity/identityLabels.ts"
import {
  readFirmIdentity,
  readProfile,
  saveFirmIdentity,
  saveProfile,
} from "#interface/settings/identity/identityClient.ts"
import { IdentityField } from "#interface/settings/identity/IdentityField.tsx"
import { SetupStep, type SetupStepNavigation } from "./SetupStep.tsx"

/**
 * Profile and firm are saved by separate calls, and these two lists decide which field goes with
 * which.
 */
const PROFILE_FIELDS = ["name", "fonction"] as const
const FIRM_FIELDS = ["raisonSociale", "adresse", "ville"] as const
type Field = (typeof PROFILE_FIELDS)[number] | (typeof FIRM_FIELDS)[number]
type Values = Record<Field, string>

/**
 * Its keys are also the list of fields that readIdentity picks from the answers, so a new field
 * must be added here too.
 */
const EMPTY: Values = { name: "", fonction: "", raisonSociale: "", adresse: "", ville: "" }
const PLACEHOLDERS: Partial<Record<IdentityFieldName, string>> = {
  name: "Prénom Nom",
  fonction: "Architecte, chef de projet…",
}

/** Blank fields are not sent: what is stored stays. */
export function nonBlankFields<Name extends Field>(
  values: Values,
  fields: readonly Name[],
): Partial<Record<Name, string>> {
  // Trimming serves only the test; the value is passed on as typed. With name " Ana " and fonction
  // "  ", the result is { name: " Ana " }.
  return Object.fromEntries(
    fields.filter((field) => values[field].trim() !== "").map((field) => [field, values[field]]),
  ) as Partial<Record<Name, string>>
}

async function readIdentity(): Promise<{ values: Values; firmEditable: boolean }> {
  // The two reads run together. A failed firm read is tolerated and only hides the firm fields,
  // whereas a failed profile read rejects and puts the step offline.
  const [profile, firm] = await Promise.all([readProfile(), readFirmIdentity().catch(() => undefined)])
  // Where both have a field of the same name, the profile's value wins.
  const known = { ...firm, ...profile }
  // Reduces the answers to the known fields and turns absent values into "", which keeps the
  // inputs controlled.
  const values = Object.fromEntries(Object.keys(EMPTY).map((field) => [field, known[field as Field] ?? ""]))
  // Without a firm, or without an explicit true, the firm fields stay hidden and unsent.
  return { values: values as Values, firmEditable: firm?.peutModifier === true }
}

export function SetupIdentityStep({ etape, total, onRetour, onSuite }: SetupStepNavigation) {
  const [status, setStatus] = useState<"chargement" | "ok" | "hors-ligne">("chargement")
  const [values, setValues] = useState(EMPTY)
  const [firmEditable, setFirmEditable] = useState(false)
  const [saving, setSaving] = useState(false)
  const [error, setError] = useState("")

  useEffect(() => {
    let gone = false
    readIdentity().then(
      (identity) => {
        // The user may leave the step before the answer arrives; a late one is then ignored.
        if (gone) return
        setValues(identity.values)
        setFirmEditable(identity.firmEditable)
        setStatus("ok")
      },
      () => !gone && setStatus("hors-ligne"),
    )
    return () => void (gone = true)
  }, [])

  async function save(event: FormEvent) {
    event.preventDefault()
    // The Enter key submits the form too, so a disabled button alone is not relied on here.
    if (saving || status !== "ok") return
    setSaving(true)
    try {
      const profile = nonBlankFields(values, PROFILE_FIELDS)
      // An empty selection makes no call. The profile goes first: if the firm's save then fails,
      // the profile is already stored and a retry sends it again.
      if (Object.keys(profile).length > 0) await saveProfile(profile)
      const firm = firmEditable ? nonBlankFields(values, FIRM_FIELDS) : {}
      if (Object.keys(firm).length > 0) await saveFirmIdentity(firm)
      // Reached only when both saves succeeded. The saving state is kept, so the form stays locked
      // while the setup moves on.
      onSuite()
    } catch (failure) {
      // Anything thrown that is not an Error, or has an empty message, gets the general text.
      setError((failure instanceof Error && failure.message) || "Enregistrement impossible.")
      setSaving(false)
    }
  }

  // Called as a plain function, not used as a component: a component defined here would be new on
  // each render and its input would lose the focus while typing.
  const field = (nom: Field, large = false) => (
    <IdentityField
      key={nom}
      nom={nom}
      large={large}
      autoFocus={nom === "name"}
      placeholder={PLACEHOLDERS[nom]}
      valeur={values[nom]}
      onChange={(text) => {
        setValues({ ...values, [nom]: text })
        // Typing clears the error of the last attempt.
        setError("")
      }}
    />
  )

  return (
    <form noValidate onSubmit={save}>
      <SetupStep
        etape={etape}
        total={total}
        testid="demarrage-identite"
        titre={
          <>
            <em>Qui</em> signe vos courriers ?
          </>
        }
        actions={
          <>
            <Button onClick={onRetour}>Retour</Button>
            <Button data-testid="demarrage-identite-passer" disabled={saving} onClick={onSuite}>
              Passer
            </Button>
            <Button
              data-testid="demarrage-identite-enregistrer"
              htmlType="submit"
              type="primary"
              disabled={saving || status !== "ok"}
            >
              {saving ? "Enregistrement…" : "Enregistrer et continuer →"}
            </Button>
          </>
        }
      >
        <p>
          Orvel met ces informations sous vos courriers et comptes rendus. Facultatif — tout se complète dans{" "}
          <span className="first-run-setting">Réglages › Profil</span> et{" "}
          <span className="first-run-setting">Réglages › Cabinet</span>.
        </p>
        {status === "chargement" && <p className="first-run-note">Chargement…</p>}
        {status === "hors-ligne" && (
          <p className="first-run-note">
            Impossible de joindre Orvel pour l’instant : vous pourrez renseigner ces informations plus tard
            dans Réglages.
          </p>
        )}
        {status === "ok" && (
          <div className="identity-fields">
            <div className="identity-grid">
              {PROFILE_FIELDS.map((nom) => field(nom))}
              {firmEditable && FIRM_FIELDS.map((nom) => field(nom, nom === "raisonSociale"))}
            </div>
          </div>
        )}
        {error && (
          <p role="alert" className="first-run-error">
            {error}
          </p>
        )}
      </SetupStep>
    </form>
  )
}
