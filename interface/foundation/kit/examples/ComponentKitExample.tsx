/*
 * Sets antd controls next to the kit's own buttons, fields and window so that differences in look
 * or behaviour show at once. Most controls are left uncontrolled and save nothing. The one piece
 * of state says which of two windows is open, and both windows report back through the same close
 * function. The example statements feed the lot lists and the table, so a change to them shows in
 * both.
 */
import {
  Button,
  Checkbox,
  DatePicker,
  Input,
  Modal,
  Radio,
  Segmented,
  Select,
  Space,
  Switch,
  Table,
  Tabs,
  Tag,
  Tooltip,
} from "antd"
import { useState } from "react"
import { GuardedModal } from "../GuardedModal.tsx"
import { EXAMPLE_STATEMENTS } from "./exampleStatements.ts"

/**
 * Built once at module load and shared by both lot lists. The value is the statement's id, not the
 * lot number, so two statements on one lot would still give two distinct options.
 */
const LOTS = EXAMPLE_STATEMENTS.map(({ id, lot }) => ({
  value: id,
  label: `Lot ${lot.num} — ${lot.designation}`,
}))

/** The component kit beside our own parts: they must look and behave as one. */
export function ComponentKitExample() {
  // One value for both windows, so opening one can never leave the other open; null means neither.
  const [opened, setOpened] = useState<"ours" | "theirs" | null>(null)
  // Serves as cancel and as confirm: in the antd window OK and Cancel both end here, and nothing
  // typed is read.
  const close = () => setOpened(null)
  // The two windows live differently. GuardedModal is mounted only while opened is "ours", so its
  // uncontrolled fields start empty at each opening. The antd Modal stays in the tree and follows
  // its open prop, because it plays its own closing animation, and by default it keeps its content
  // once shown. The list and date picker inside GuardedModal matter too: antd renders their
  // drop-downs at the end of the body by default, outside the window's own markup.
  return (
    <div className="inner">
      <section className="card">
        <h2 className="card-t">Boutons et champs</h2>
        <Space wrap size={[8, 12]}>
          <Button type="primary">Enregistrer</Button>
          <Button>Annuler</Button>
          <Button danger>Supprimer</Button>
          <Button type="text">Passer</Button>
          <Button type="primary" disabled>
            Enregistrer
          </Button>
          <button type="button" className="btn primary">
            Enregistrer
          </button>
          <button type="button" className="btn">
            Annuler
          </button>
          <Input placeholder="Nom du chantier" style={{ width: 200 }} />
          <input className="fld" placeholder="Nom du chantier" style={{ width: 200 }} />
          <Select placeholder="Choisir un lot" options={LOTS} style={{ width: 240 }} />
          <DatePicker />
          <Checkbox defaultChecked>Envoyer une copie</Checkbox>
          <Radio defaultChecked>Par courriel</Radio>
          <Switch defaultChecked />
          <Segmented options={["Mois", "Semaine", "Jour"]} />
          <Tag>Brouillon</Tag>
          <Tooltip title="Une précision courte">
            <Button type="link">Pourquoi ?</Button>
          </Tooltip>
        </Space>
      </section>
      <section className="card">
        <h2 className="card-t">Fenêtres</h2>
        <div className="dec">
          <button type="button" className="btn" onClick={() => setOpened("ours")}>
            Choisir un lot
          </button>
          <Button onClick={() => setOpened("theirs")}>Préférences</Button>
        </div>
      </section>
      <Tabs items={["Situations", "Avenants", "Décompte"].map((label) => ({ key: label, label }))} />
      <Table
        size="middle"
        pagination={false}
        rowKey="id"
        dataSource={EXAMPLE_STATEMENTS.slice(0, 3)}
        columns={[
          { title: "Lot", render: (_, { lot }) => lot.designation },
          { title: "Travaux", dataIndex: "objet" },
          { title: "N°", dataIndex: "numero", align: "right" },
        ]}
      />
      {opened === "ours" && (
        <GuardedModal
          titre="Choisir un lot"
          testid="exemple-fenetre-lot"
          onFermer={close}
          actions={
            <button type="button" className="mbtn" onClick={close}>
              Annuler
            </button>
          }
        >
          <Select placeholder="Choisir un lot" options={LOTS} data-testid="exemple-liste" />
          <DatePicker placeholder="Jour de la visite" />
        </GuardedModal>
      )}
      <Modal title="Préférences" open={opened === "theirs"} onCancel={close} onOk={close}>
        <Input placeholder="Votre signature" />
      </Modal>
    </div>
  )
}
