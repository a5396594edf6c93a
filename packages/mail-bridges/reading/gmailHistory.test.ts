/*
 * Checks how a list of Gmail history records is reduced to one final state per message. Each case
 * gives records in order and the exact elements expected, so both the reading of label changes and
 * the merging of successive changes are covered.
 */
import { expect, it } from "vitest"
import { elementsGmail, type HistoryRecord } from "./gmailHistory.ts"

/**
 * The labels are those left after the change, as the history reports them, not those before it.
 * The fixed id makes successive records speak of the same message and therefore merge.
 */
const message = (...labelIds: string[]) => ({ id: "m", threadId: "t", labelIds })

// Fields the change says nothing about must stay absent: the archived message has no `lu`, because
// its read state is unknown here. A draft's arrival yields nothing, yet its deletion is told,
// since deletions do not pass through the draft filter. A later arrival must also clear an earlier
// `supprime`.
it.each<[string, HistoryRecord[], object[]]>([
  [
    "a message read after its arrival",
    [
      { messagesAdded: [{ message: message("INBOX", "UNREAD") }] },
      { labelsRemoved: [{ message: message("INBOX"), labelIds: ["UNREAD"] }] },
    ],
    [{ messageId: "m", threadId: "t", lu: true, archive: false, corbeille: false, emplacement: "RECEPTION" }],
  ],
  [
    "an archived message",
    [{ labelsRemoved: [{ message: message("IMPORTANT"), labelIds: ["INBOX"] }] }],
    [{ messageId: "m", threadId: "t", archive: true, emplacement: "ARCHIVE" }],
  ],
  [
    "an archived message that has no label left",
    [{ labelsRemoved: [{ message: { id: "m", threadId: "t" }, labelIds: ["INBOX"] }] }],
    [{ messageId: "m", threadId: "t", archive: true, emplacement: "ARCHIVE" }],
  ],
  [
    "a message taken out of the inbox that a label still holds: filed, not archived",
    [{ labelsRemoved: [{ message: message("Label_7"), labelIds: ["INBOX"] }] }],
    [{ messageId: "m", threadId: "t", emplacement: "RANGE" }],
  ],
  [
    "a message thrown away, then taken back",
    [
      { labelsAdded: [{ message: message("TRASH"), labelIds: ["TRASH"] }] },
      { labelsRemoved: [{ message: message("INBOX"), labelIds: ["TRASH"] }] },
    ],
    [{ messageId: "m", threadId: "t", corbeille: false, emplacement: "RECEPTION" }],
  ],
  ["a draft", [{ messagesAdded: [{ message: message("DRAFT") }] }], []],
  [
    "a deleted draft",
    [
      { messagesAdded: [{ message: message("DRAFT") }] },
      { messagesDeleted: [{ message: message("DRAFT") }] },
    ],
    [{ messageId: "m", threadId: "t", supprime: true }],
  ],
  [
    "a message back after its deletion",
    [{ messagesDeleted: [{ message: { id: "m" } }] }, { messagesAdded: [{ message: message("SENT") }] }],
    [{ messageId: "m", threadId: "t", lu: true, archive: false, corbeille: false, emplacement: "ENVOYES" }],
  ],
  [
    "a label that says nothing, on a message without its labels",
    [{ labelsAdded: [{ message: { id: "m" }, labelIds: ["STARRED"] }] }],
    [],
  ],
])("tells of %s", (_, records, elements) => {
  expect(elementsGmail(records)).toEqual(elements)
})
