import { randomBase36 } from "../state/randomText.ts"

export interface PreviewMetadata {
  fileName?: string
  title?: string
  filePath?: string
  workspace?: string
  language?: string
  projectId?: string
  [field: string]: unknown
}

/** One document of the panel beside the chat. */
export interface PreviewTab {
  id: string
  content: string
  /** "markdown", "html", "code", "diff", "image" or another kind with a viewer of its own. */
  contentType: string
  metadata?: PreviewMetadata
  title: string
  /** Whether the content differs from the original. */
  isDirty: boolean
  originalContent: string
}

export interface PreviewTabs {
  tabs: PreviewTab[]
  activeTabId: string | null
}

/** A piece of a previewed page, picked to be spoken of in the next message. */
export interface DomSnippet {
  id: string
  tag: string
  html: string
}

export interface PreviewState extends PreviewTabs {
  isOpen: boolean
  /** One at most: each pick takes the place of the last. */
  domSnippets: DomSnippet[]
}

export const CLOSED_PREVIEW: PreviewState = { isOpen: false, tabs: [], activeTabId: null, domSnippets: [] }

const LONGEST_COMPARED_CONTENT = 100_000

export function withContents(
  tab: Omit<PreviewTab, "isDirty">,
  content: string,
  originalContent: string,
): PreviewTab {
  return { ...tab, content, originalContent, isDirty: content !== originalContent }
}

/** Whether what is asked may be shown by what is there, as far as their projects go. */
export function sameProjectScope(
  asked: { projectId?: string } | undefined,
  shown: { projectId?: string } | undefined,
): boolean {
  return !shown?.projectId || shown.projectId === asked?.projectId
}

function trimmed(metadata: PreviewMetadata | undefined) {
  const text = (value: unknown) => (typeof value === "string" ? value.trim() : "")
  return {
    filePath: text(metadata?.filePath),
    fileName: text(metadata?.fileName),
    title: text(metadata?.title),
  }
}

function showsSame(
  tab: PreviewTab,
  contentType: string,
  content: string | undefined,
  metadata: PreviewMetadata | undefined,
): boolean {
  if (tab.contentType !== contentType || !sameProjectScope(metadata, tab.metadata)) return false
  const asked = trimmed(metadata)
  const shown = trimmed(tab.metadata)
  if (asked.filePath && shown.filePath) return asked.filePath === shown.filePath
  if (asked.fileName) return asked.fileName === shown.fileName && !asked.filePath && !shown.filePath
  if (asked.title) return asked.title === shown.title
  return (
    !asked.filePath &&
    Boolean(content) &&
    content!.length < LONGEST_COMPARED_CONTENT &&
    content!.trim() === tab.content.trim()
  )
}

/** The tab that already shows this content, by the file it stands for rather than by its text. */
export function findPreviewTab(
  tabs: readonly PreviewTab[],
  contentType: string,
  content?: string,
  metadata?: PreviewMetadata,
): PreviewTab | undefined {
  return tabs.find((tab) => showsSame(tab, contentType, content, metadata))
}

/** What the agent says it does with a file is not part of the file's name. */
function withoutAction(title: string): string {
  return /^(?:writing to|reading|creating|updating)\s+(.+)$/i.exec(title.trim())?.[1] ?? title
}

function titleOf(contentType: string, metadata: PreviewMetadata | undefined): string {
  const given = metadata?.fileName || metadata?.title
  if (given) return withoutAction(given)
  switch (contentType) {
    case "markdown":
      return "Markdown"
    case "diff":
      return "Diff"
    case "code":
      return metadata?.language || "Code"
    case "image":
      return "Image"
    default:
      return "Preview"
  }
}

/** Shows a content in the tab that stands for it, else in a new one. What the user typed is never replaced. */
export function openTab(
  state: PreviewState,
  content: string,
  contentType: string,
  metadata?: PreviewMetadata,
): PreviewState {
  const found = findPreviewTab(state.tabs, contentType, content, metadata)
  if (!found) {
    const id = `${contentType}-${Date.now()}-${randomBase36(7)}`
    const title = titleOf(contentType, metadata)
    const opened = { id, content, contentType, metadata, title, isDirty: false, originalContent: content }
    return { ...state, isOpen: true, tabs: [...state.tabs, opened], activeTabId: id }
  }
  const shown = found.isDirty ? found : withContents(found, content, content)
  const described = metadata ? { ...shown, metadata: { ...found.metadata, ...metadata } } : shown
  const tabs = state.tabs.map((tab) => (tab === found ? described : tab))
  return { ...state, isOpen: true, tabs, activeTabId: found.id }
}

/** Closing the last tab closes the panel. */
export function closeTab(state: PreviewState, id: string): PreviewState {
  const tabs = state.tabs.filter((tab) => tab.id !== id)
  const activeTabId = state.activeTabId === id ? (tabs.at(-1)?.id ?? null) : state.activeTabId
  return { ...state, tabs, activeTabId, isOpen: state.isOpen && tabs.length > 0 }
}

export function closeTabOfFile(state: PreviewState, filePath: string): PreviewState {
  const tab = state.tabs.find(({ metadata }) => metadata?.filePath === filePath)
  return tab ? closeTab(state, tab.id) : state
}

/** The agent wrote the file: its tabs follow, but those the user is editing. */
export function followFile(state: PreviewState, filePath: string, content: string): PreviewState {
  const follows = ({ metadata, isDirty }: PreviewTab) => metadata?.filePath === filePath && !isDirty
  if (!state.tabs.some(follows)) return state
  return {
    ...state,
    tabs: state.tabs.map((tab) => (follows(tab) ? withContents(tab, content, content) : tab)),
  }
}
