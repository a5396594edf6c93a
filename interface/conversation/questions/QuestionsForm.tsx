/*
 * Draws one fieldset a question and hands the answers over as strings, index by index with the
 * questions. Choices and free texts live in two lists, and the answers are derived from both at
 * each render. The list of texts takes its length from the first render, so another set of
 * questions needs a fresh instance.
 */
import { useId, useState } from "react"
import { useTranslation } from "react-i18next"
import type { AskUserQuestion } from "#common/conversation/runEvents.ts"

/**
 * Stands in the choices for a free answer; an option with this very label would be taken for it.
 */
const OTHER_CHOICE = "__other__"

interface QuestionsFormProps {
  questions: readonly AskUserQuestion[]
  /** Receives one answer a question, in their order. */
  onSubmit(answers: string[]): void
}

export function QuestionsForm({ questions, onSubmit }: QuestionsFormProps) {
  const { t } = useTranslation()
  const [choices, setChoices] = useState<readonly (string | undefined)[]>([])
  const [texts, setTexts] = useState<readonly string[]>(() => questions.map(() => ""))
  const isFree = (index: number) => questions[index]!.options.length === 0 || choices[index] === OTHER_CHOICE
  // Typed text outlives a switch to an option and back, since choosing replaces the choices alone.
  const answers = questions.map((_, index) => (isFree(index) ? texts[index]!.trim() : (choices[index] ?? "")))
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault()
        onSubmit(answers)
      }}
    >
      {questions.map((question, index) => (
        <fieldset key={question.id}>
          <legend>{question.text}</legend>
          {question.options.length > 0 && (
            <Choices
              options={question.options}
              chosen={choices[index]}
              choose={(label) => setChoices(Object.assign([...choices], { [index]: label }))}
            />
          )}
          {isFree(index) && (
            <textarea
              aria-label={`${question.text} — réponse libre`}
              // Where the user has just asked for it.
              autoFocus={choices[index] === OTHER_CHOICE}
              rows={question.options.length > 0 ? 1 : 2}
              value={texts[index]}
              onChange={({ target }) => setTexts(texts.with(index, target.value))}
            />
          )}
        </fieldset>
      ))}
      <button type="submit" className="ask-user-confirm" disabled={!answers.every(Boolean)}>
        {t("messages.confirm")}
      </button>
    </form>
  )
}

function Choices({
  options,
  chosen,
  choose,
}: {
  options: AskUserQuestion["options"]
  chosen: string | undefined
  choose(label: string): void
}) {
  // Radios exclude each other by name, so each question needs a group name of its own.
  const group = useId()
  return [...options.map(({ label }) => [label, label] as const), [OTHER_CHOICE, "Autre…"] as const].map(
    ([value, label]) => (
      <label key={value}>
        <input type="radio" name={group} checked={chosen === value} onChange={() => choose(value)} />
        {label}
      </label>
    ),
  )
}
