/*
 * Turns the events of a run, one after the other, into the answer that is stored: its text, tool
 * journal, plan and notices. `recordEvent` leaves the given answer untouched and returns a changed
 * copy, or the same object when there is nothing to keep. Order matters, since a result completes
 * the journal entry that its call added earlier.
 */
import { ASK_USER_INTERRUPT, type RunEvent } from "#common/conversation/runEvents.ts"
import type { AnswerDetails, ToolEntry } from "#common/conversation/storedConversation.ts"

/** An answer as it grows. */
export interface Answer {
  contentText: string
  contentJson: AnswerDetails
}

/** Adds to a stored answer what an event told the page, so that the conversation opens again as it was seen. */
export function recordEvent(answer: Answer, event: RunEvent): Answer {
  const details = answer.contentJson
  const withDetails = (changes: Partial<AnswerDetails>): Answer => ({
    ...answer,
    contentJson: { ...details, ...changes },
  })
  switch (event.type) {
    case "token":
      return { ...answer, contentText: answer.contentText + event.text }
    case "tool_call": {
      const { name, titre, callId, args, detail } = event
      return withDetails({
        toolJournal: [...details.toolJournal, { name, titre, callId, args, detailAppel: detail }],
      })
    }
    // The title of the call stays unless the result brings its own. A result that matches no entry
    // changes nothing.
    case "tool_result":
      return withDetails({
        toolJournal: changeEntry(details.toolJournal, (entry) => isAbout(event, entry), {
          result: event.summary,
          detailResultat: event.detail,
          ...(event.titre && { titre: event.titre }),
        }),
      })
    case "ask_user": {
      const { question, payload } = event
      // Counted before the new entry is added: with one question in the journal, the next is
      // `ask_user#2`.
      const asked = details.toolJournal.filter(({ name }) => name === "ask_user").length
      const entry: ToolEntry = {
        name: "ask_user",
        titre: "Demande de précision",
        // The page numbers them the same way.
        callId: `ask_user#${asked + 1}`,
        args: { question, ...payload },
        result: { __type: ASK_USER_INTERRUPT, question, payload },
      }
      // The question follows the text after an empty line, or stands alone when nothing was
      // written before it.
      return {
        contentText: [answer.contentText.trim(), question].filter(Boolean).join("\n\n"),
        contentJson: { ...details, toolJournal: [...details.toolJournal, entry] },
      }
    }
    case "todo_update":
      // The new list replaces the former plan; nothing is merged.
      return withDetails({ planTravail: event.todos })
    case "notice":
      // Progress is only for the page that watches the run, so it is not kept.
      if (event.scope === "progress") return answer
      return withDetails({
        avertissements: [...(details.avertissements ?? []), { level: "warning", message: event.message }],
      })
    default:
      return answer
  }
}

/** The call that a result ends: its own, else the last open one of the same tool. */
function isAbout(result: { callId?: string; name: string }, entry: ToolEntry): boolean {
  // A result with an id never falls back on the name, even if no entry has that id.
  return result.callId
    ? entry.callId === result.callId
    : entry.name === result.name && entry.result === undefined
}

function changeEntry(
  journal: ToolEntry[],
  isWanted: (entry: ToolEntry) => boolean,
  changes: Partial<ToolEntry>,
): ToolEntry[] {
  // The last match wins: with two open calls of one tool and no ids, the first result goes to the
  // later call, and the next result to the earlier one.
  const index = journal.findLastIndex(isWanted)
  return index < 0 ? journal : journal.with(index, { ...journal[index]!, ...changes })
}
