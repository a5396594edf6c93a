// @vitest-environment happy-dom
import { act, renderHook, waitFor } from "@testing-library/react"
import { expect, test, vi } from "vitest"
import type { BridgeAnswer } from "#interface/foundation/bridge/channelRecords.ts"
import { conversation, ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { draftOf } from "../drafts/draft.ts"
import { MessageListProvider, useMessageList, useMessageLstCache } from "../messages/MessageListProvider.tsx"
import { useConversationSending } from "./useConversationSending.ts"

vi.spyOn(console, "info").mockImplementation(() => {})
vi.spyOn(console, "error").mockImplementation(() => {})
vi.mock("#interface/foundation/links/showError.ts", () => ({ showWarning: vi.fn() }))

const turns: { input: string; end: (answer: BridgeAnswer) => void }[] = []
conversation.get.provider(() => null)
conversation.update.provider(() => true)
// Stopping ends the latest turn as a success, so its message counts as taken and stays in the
// list.
conversation.stopStream.provider(() => {
  turns.at(-1)!.end({ success: true })
  return { success: true }
})
conversation.sendMessage.provider(({ input }) => {
  const { promise, resolve } = Promise.withResolvers<BridgeAnswer>()
  turns.push({ input, end: resolve })
  return promise
})
ipcBridge.database.getConversationMessages.provider(() => [])

/**
 * The file gives a second thing to look for when a command comes back: typed("b") carries
 * "/b.pdf".
 */
const typed = (input: string) => ({ input, files: [`/${input}.pdf`] })

test("one turn at a time; the others wait, and nothing typed is lost", async () => {
  const { result } = renderHook(
    () => {
      const isLoaded = useMessageLstCache("c").data
      return { isLoaded, list: useMessageList(), ...useConversationSending("c") }
    },
    { wrapper: ({ children }) => <MessageListProvider conversationId="c">{children}</MessageListProvider> },
  )
  // The stored messages are loaded first, so that the list lengths checked below count only what
  // the test sends.
  await waitFor(() => expect(result.current.isLoaded).toBe(true))
  const inputs = () => result.current.queue.items.map(({ input }) => input)
  const reached = async (count: number) => {
    await waitFor(() => expect(turns).toHaveLength(count))
    return turns[count - 1]!
  }

  // Sent in one gesture, before anything is drawn.
  act(() => {
    // All three calls use the same render, where `isBusy` is still false. "b" and "c" are queued
    // only because `send` asks the run state itself.
    for (const input of ["a", "b", "c"]) void result.current.send(typed(input))
  })
  const first = await reached(1)
  // Only the first line is compared, since the text sent also mentions the attached file.
  expect([first.input.split("\n")[0], inputs(), result.current.isBusy]).toEqual(["a", ["b", "c"], true])
  expect(result.current.list).toHaveLength(1)

  // Stopped, it gives way to the next one, which the backend refuses.
  await act(() => result.current.stop())
  const second = await reached(2)
  await act(async () => second.end({ success: false, msg: "Refus" }))
  await waitFor(() => expect(result.current.isBusy).toBe(false))
  // The refused "b" is still at the head of the queue, which pauses instead of trying "c". The
  // list holds "a" alone, as the text of "b" was removed.
  expect([inputs(), result.current.queue.isPaused]).toEqual([["b", "c"], true])
  expect(result.current.list).toHaveLength(1)

  // Taken back into the box, it lets the last one leave.
  act(() => result.current.edit(result.current.queue.items[0]!))
  // Three turns and not four: "b" went to the draft with its file, and "c" left without a new
  // send.
  const third = await reached(3)
  expect([third.input.split("\n")[0], draftOf("c")]).toEqual([
    "c",
    { content: "b", uploadFile: ["/b.pdf"], atPath: [] },
  ])
  await act(async () => third.end({ success: true }))

  // Sent from the box and refused, it comes back there.
  act(() => void result.current.send(typed("d")))
  // With the queue empty and nothing running, "d" is sent directly. Its refusal therefore leads to
  // the draft and not to the queue, and its text is put before the "b" already there.
  const last = await reached(4)
  await act(async () => last.end({ success: false, msg: "Refus" }))
  await waitFor(() => expect(draftOf("c").content).toBe("d\n\nb"))
})
