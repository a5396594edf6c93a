import type { MailboxAccess, MailEnvironment } from "../provider.ts"
import { type ProviderApi, type ProviderRequest, providerApi } from "./providerApi.ts"

export interface GraphRecipient {
  readonly emailAddress?: { readonly address?: string; readonly name?: string }
}

export interface GraphMessage {
  readonly id?: string
  readonly conversationId?: string
  readonly from?: GraphRecipient
  readonly toRecipients?: readonly GraphRecipient[]
  readonly ccRecipients?: readonly GraphRecipient[]
  readonly subject?: string
  readonly bodyPreview?: string
  readonly body?: { readonly contentType?: string; readonly content?: string }
  readonly receivedDateTime?: string
  readonly sentDateTime?: string
  readonly hasAttachments?: boolean
  readonly isRead?: boolean
  readonly isDraft?: boolean
  readonly parentFolderId?: string
  readonly internetMessageId?: string
  readonly webLink?: string
}

export interface GraphAttachment {
  readonly "@odata.type"?: string
  readonly id?: string
  readonly name?: string
  readonly contentType?: string
  readonly size?: number
  readonly contentBytes?: string
}

export interface GraphPage<Entry> {
  readonly value?: readonly Entry[]
  readonly "@odata.nextLink"?: string
  readonly "@odata.deltaLink"?: string
}

/** With it a message keeps its identifier when it moves or is sent; without it, Graph gives ordinary identifiers. */
export const PREFER_IMMUABLE = 'IdType="ImmutableId"'

export function graphApi(environment: MailEnvironment, access: MailboxAccess): ProviderApi {
  return providerApi(environment, access, { name: "Outlook", root: environment.hosts.graph })
}

/** The same request, asked and answered with identifiers that last. */
export function immutable(request: ProviderRequest): ProviderRequest {
  return { ...request, headers: { Prefer: PREFER_IMMUABLE, ...request.headers } }
}

/** A path whose identifiers hold whatever the provider likes. */
export function graphPath(parts: TemplateStringsArray, ...identifiers: string[]): string {
  return String.raw({ raw: parts }, ...identifiers.map(encodeURIComponent))
}

/** A text between single quotes, in a filter. */
export function odata(text: string): string {
  return `'${text.replaceAll("'", "''")}'`
}
