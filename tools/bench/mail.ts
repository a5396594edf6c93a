/*
 * Compares the mail bridges with bare requests for reading, and with the size of the attachments
 * for sending, against mail providers started for the run. The readings are timed in this process.
 * For the sendings, this file is started again as a child for each provider, with its role as JSON
 * in the argument; the child runs `memoryOfSending` and prints a number of bytes, which the parent
 * reads from its output. The providers are stopped only once the children are done, since these
 * send to them.
 */
import { execFile } from "node:child_process"
import { readFileSync, writeFileSync } from "node:fs"
import { promisify } from "node:util"
import { systemClock } from "#mail-bridges/environment.ts"
import type { MailEnvironment, MailHosts } from "#mail-bridges/provider.ts"
import { gmailReading } from "#mail-bridges/reading/gmailReading.ts"
import { gmailSending } from "#mail-bridges/sending/gmailSending.ts"
import { outlookSending } from "#mail-bridges/sending/outlookSending.ts"
import { lireEnvoi } from "#mail-bridges/sending/sendRequest.ts"
import { type MailProviders, startMailProviders } from "#tests/stand-ins/mail/mailProviders.ts"

const MESSAGES = 10_000
const ROUNDS = 5
const ATTACHMENTS = 4
const ATTACHMENT_BYTES = 5_000_000

const environment = (hosts: MailHosts): MailEnvironment => ({
  fetch,
  clock: systemClock,
  hosts,
  // Stays silent: in the child process, the output has to be the one number that the parent
  // parses.
  log: () => {},
})

export async function measure(): Promise<{ name: string; ratio: number; target: number }[]> {
  const providers = await startMailProviders()
  try {
    return [...(await measureReading(providers)), ...(await measureSending(providers))]
  } finally {
    await providers.stop()
  }
}

/** The application's readings beside the same requests made bare, their JSON parsed. */
async function measureReading({ gmail: mailbox, hosts }: MailProviders) {
  const html = "<p>Bonjour,<br>les r&eacute;serves du <b>lot 03</b> restent &agrave; lever.</p>\n".repeat(30)
  const text = "Bonjour,\nles réserves du lot 03 restent à lever.\n\n".repeat(30)
  // Counts 0, 4, 8 and so on get no `text`, which makes 2,500 of the 10,000. Spreading `false`
  // adds no property.
  for (let count = 0; count < MESSAGES; count += 1) {
    // Most mails bring their plain text; some are HTML alone.
    mailbox.receive({ to: "anne@moe.fr", subject: `Réserves ${count}`, html, ...(count % 4 > 0 && { text }) })
  }
  const gmail = gmailReading(environment(hosts), mailbox.access)
  const headers = { Authorization: `Bearer ${await mailbox.access.accessToken()}` }
  const bare = async <Answer>(path: string): Promise<Answer> => {
    const answer = await fetch(`${hosts.gmail}/gmail/v1/users/me${path}`, { headers })
    return answer.json() as Promise<Answer>
  }
  const ids = [...mailbox.messages.keys()]

  return [
    {
      name: "relève de 10 000 messages Gmail / requêtes nues",
      target: 1.5,
      ratio: await timeRatio(
        async () => {
          // `boite` gives one page at a time; the loop hands back its `curseur` until `suite` is
          // falsy, to go through the whole mailbox as the bare side does.
          let releve = await gmail.boite()
          while (releve.suite) releve = await gmail.boite(releve.curseur)
        },
        async () => {
          const query = `/messages?q=${encodeURIComponent("newer_than:30d -in:chats -in:spam -in:trash -in:drafts")}`
          let page = ""
          // The first request has no page token. Each answer brings the token of the next page,
          // and an answer without one ends the loop.
          do {
            const { nextPageToken } = await bare<{ nextPageToken?: string }>(`${query}&maxResults=100${page}`)
            page = nextPageToken ? `&pageToken=${nextPageToken}` : ""
          } while (page)
        },
      ),
    },
    {
      name: "lecture de 10 000 messages Gmail / requêtes nues",
      target: 1.5,
      ratio: await timeRatio(
        async () => {
          for (const id of ids) await gmail.lireMessage(id)
        },
        async () => {
          // One at a time, like the reading it is compared with, so that neither side gains from
          // overlapping requests.
          for (const id of ids) await bare(`/messages/${id}?format=full`)
        },
      ),
    },
  ]
}

/** Median of the ratios of rounds run side by side, after one to warm up. */
async function timeRatio(work: () => Promise<void>, reference: () => Promise<void>): Promise<number> {
  const time = async (run: () => Promise<void>) => {
    const start = performance.now()
    await run()
    return performance.now() - start
  }
  const ratios: number[] = []
  // `<=` makes six rounds of the five wanted. The first is dropped below, and index 2 is the
  // middle of the five left.
  for (let round = 0; round <= ROUNDS; round += 1) ratios.push((await time(work)) / (await time(reference)))
  return ratios.slice(1).toSorted((left, right) => left - right)[Math.floor(ROUNDS / 2)]!
}

/** Each sending in a process of its own, whose memory then holds nothing else. */
async function measureSending({ gmail, outlook, hosts }: MailProviders) {
  const mailboxes = { Gmail: gmail, Outlook: outlook }
  const rows = []
  for (const [name, { access }] of Object.entries(mailboxes)) {
    // The child shares no objects with this process, so it gets the token itself, fetched here, in
    // place of `access`.
    const role = JSON.stringify({ name, hosts, token: await access.accessToken() })
    // A child that fails rejects this promise and ends the measure, rather than leaving an empty
    // output to be read as 0.
    const { stdout } = await promisify(execFile)(process.execPath, [
      "--expose-gc",
      import.meta.filename,
      role,
    ])
    // The attachments make 4 × 5,000,000 bytes: a child that prints 50,000,000 gives 2.5.
    const ratio = Number(stdout) / (ATTACHMENTS * ATTACHMENT_BYTES)
    rows.push({ name: `mémoire d’un mail ${name} / ses 20 Mo de pièces jointes`, ratio, target: 3 })
  }
  return rows
}

/**
 * The result is the rise of resident memory from just before the measured mail to its peak, plus
 * the attachments already held when the rise began.
 */
async function memoryOfSending(role: string): Promise<number> {
  const { name, hosts, token } = JSON.parse(role) as { name: string; hosts: MailHosts; token: string }
  const sending = name === "Gmail" ? gmailSending : outlookSending
  const mailbox = sending(environment(hosts), { accessToken: async () => token })
  const request = (tentative: string, count: number) => {
    // Eight base64 characters carry six bytes. `repeat` drops the fraction of 5,000,000 / 6, so an
    // attachment has 833,333 repeats: 6,666,664 characters for 4,999,998 bytes.
    const pieces = Array.from({ length: count }, () => ({
      nom: "plan.pdf",
      base64: "cGxhbnBs".repeat(ATTACHMENT_BYTES / 6),
    }))
    return lireEnvoi({ mode: "NOUVEAU", a: ["a@b.fr"], tentative, pieces })
  }
  // An application at work: its code is ready, and nothing is left of the mails before this one.
  for (let index = 0; index < 3; index += 1)
    await mailbox.brouillonCourrier(request(`mail-precedent-${index}`, 1))
  const received = request("mail-mesure", ATTACHMENTS)
  // Collects what the three earlier mails left, which would otherwise raise the starting point and
  // hide part of the rise.
  globalThis.gc!()
  const before = process.memoryUsage.rss()
  // Linux keeps the highest resident size of the process; this write brings it back to the present
  // size. Without it, a peak reached by the earlier mails could pass for that of the measured one.
  writeFileSync("/proc/self/clear_refs", FORGET_PEAK)
  await mailbox.brouillonCourrier(received)
  // The request stays in memory meanwhile: its attachments count too.
  const held = received.pieces.reduce((total, { base64 }) => total + base64.length, 0)
  // At one byte a character, `held` is 4 × 6,666,664 = 26,666,656 bytes, already 1.33 of the final
  // ratio.
  return held + peakMemory() - before
}

/**
 * Has to stay above the last line of the file, which runs `memoryOfSending` while the module
 * loads: a `const` can't be read before its own line has run.
 */
const FORGET_PEAK = "5"

/** From Linux itself: what Node reports begins with the peak of the process that started this one. */
function peakMemory(): number {
  // Linux gives kibibytes, hence the 1,024. If the line were absent, the result would be NaN, not
  // 0.
  return Number(/VmHWM:\s+(\d+) kB/.exec(readFileSync("/proc/self/status", "utf8"))?.[1]) * 1024
}

// True only in the child, where this file is the program itself. When the bench imports it for
// `measure`, nothing runs here.
if (import.meta.main) console.log(await memoryOfSending(process.argv[2]!))
