/*
 * Compares the working days by which an end date overruns the contractual date with the
 * bad-weather days retained so far, and words the outcome in French. The overrun is split into a
 * part that those days cover and a part left over, and the split decides both tone and message.
 * Dates are compared as text, which needs the ISO year-month-day form.
 */
import type { BadWeatherDay } from "../planning.ts"
import { counted, plural } from "../wording.ts"

export interface WeatherAllowanceResult {
  /** Retained days up to the status date. */
  disponibles: number
  /** Working days beyond the contractual date. */
  retard: number
  /**
   * `utilises` and `manque` add up to `retard`.
   */
  utilises: number
  manque: number
  ton: "neutre" | "ok" | "attention" | "retard"
  message: string
}

/** Weighs the bad-weather days retained in the site diary against the lateness beyond the contractual date. */
export function weatherAllowance(
  retained: readonly BadWeatherDay[],
  until: string,
  contractualEnd: string | null | undefined,
  end: string,
  ouvresEntre: (from: string, to: string) => number,
): WeatherAllowanceResult {
  const disponibles = retained.filter(({ jour }) => jour <= until).length
  // `ouvresEntre` counts both end dates, hence the minus one: from Monday 10 to Friday 14 March it
  // gives 5, so 4 days late. The floor at 0 keeps the result from going negative.
  const retard =
    contractualEnd && end > contractualEnd ? Math.max(0, ouvresEntre(contractualEnd, end) - 1) : 0
  const utilises = Math.min(retard, disponibles)
  const manque = retard - utilises
  const days = `${counted(disponibles, "jour")} d’intempéries ${plural(disponibles, "retenu")} au journal`
  const answer = (ton: WeatherAllowanceResult["ton"], message: string): WeatherAllowanceResult => {
    return { disponibles, retard, utilises, manque, ton, message }
  }

  // This comes before the test on `retard`, which is also 0 without a contractual date and would
  // otherwise announce that deadlines are met.
  if (!contractualEnd) {
    return answer(
      "neutre",
      `${days}. Donnez une date contractuelle à un jalon (sa fiche) pour mesurer les délais.`,
    )
  }
  if (retard === 0) return answer("ok", `Délais contractuels tenus sans les ${days}.`)
  if (manque === 0) {
    return answer(
      "attention",
      `Vous utilisez ${counted(utilises, "jour")} d’intempéries sur ${disponibles} pour rester dans les délais contractuels.`,
    )
  }
  return answer(
    "retard",
    disponibles > 0
      ? `Les ${days} ne suffisent pas : ${counted(manque, "jour")} de retard au-delà des délais contractuels.`
      : `${counted(manque, "jour")} de retard sur les délais contractuels, sans intempérie retenue pour les couvrir.`,
  )
}
