/*
 * Connects the page's delivery channel to livrer. Only four fields of the request are read:
 * jetonAuth goes into backend calls made anew for each request, the others into the demand.
 */
import type { ChannelRegistry } from "#runtime/desktopRuntime.ts"
import type { LocalBackend } from "../backendCalls.ts"
import { fields } from "../folderChannels.ts"
import { createDeliveryCalls } from "./deliveryCalls.ts"
import { type DeliverySurroundings, livrer } from "./livrer.ts"

/** A page names a document and a project; the place, the bytes and the receipt are ours. */
export function brancherIpc(
  channels: ChannelRegistry,
  backend: LocalBackend,
  surroundings: DeliverySurroundings,
): void {
  channels.handle("orvel:livraison:livrer", (_window, request) => {
    const { projectId, deliverableId, jeton, jetonAuth } = fields(request)
    const demande = { projectId: text(projectId), deliverableId: text(deliverableId), jeton: text(jeton) }
    return livrer(demande, createDeliveryCalls(backend, text(jetonAuth)), surroundings)
  })
}

/**
 * Anything but a string becomes empty, which livrer refuses for a project or a document, and which
 * chooseRoot takes as no choice made.
 */
function text(value: unknown): string {
  return typeof value === "string" ? value : ""
}
