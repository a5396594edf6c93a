/** Where users reach the people behind Orvel; given when the application is packaged, empty when there is none. */
export const SUPPORT = {
  appointmentUrl: import.meta.env.ORVEL_APPOINTMENT_URL ?? "",
  chatUrl: import.meta.env.ORVEL_SUPPORT_CHAT_URL ?? "",
  phone: import.meta.env.ORVEL_SUPPORT_PHONE ?? "",
} as Record<"appointmentUrl" | "chatUrl" | "phone", string>

/** The texts of the appointment link by the place where it stands. */
export const APPOINTMENT_TEXTS = {
  "tovan-barre": { accroche: "Une question ? Envie d’aller plus loin ?", action: "Prendre rendez-vous" },
  "tovan-barre-repliee": { accroche: "", action: "Prendre rendez-vous avec notre équipe" },
} as const

export type AppointmentPlacement = keyof typeof APPOINTMENT_TEXTS

function withQuery(address: string, name: string, value: string): string {
  if (!address) return ""
  const url = new URL(address)
  url.searchParams.set(name, value)
  return url.href
}

/** Empty when the deployment has no booking page. */
export function appointmentUrl(placement: AppointmentPlacement): string {
  return withQuery(SUPPORT.appointmentUrl, "src", placement)
}

export function supportChatUrl(): string {
  return withQuery(SUPPORT.chatUrl, "text", "Bonjour, je vous contacte depuis Orvel.")
}
