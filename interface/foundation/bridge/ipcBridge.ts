/*
 * Binds each operation that pages may ask for to a fixed message name and, where given, to the
 * types of its request and answer. Building the tree sends nothing and registers nobody: that
 * happens when a caller uses `invoke` or `emit`, or another part of the page uses `provider` or
 * `on`. `request` makes a channel answered by one provider, `event` one heard by all its
 * subscribers. The two sides meet through the name alone, so it must stay equal to what others
 * listen for or announce. Types are checked at compile time only; an answer of another shape
 * passes through unnoticed.
 */
import type { EmailAccountSummary } from "#common/desktop/orvelDesktop.ts"
import type { ModelRecord } from "../access/defaultModel.ts"
import type { RemoteUser } from "#common/identity/remoteUser.ts"
import type { LocalConversation } from "../conversations/localConversations.ts"
import type {
  ApplicationLogEntry,
  BridgeAnswer,
  ConnectedMailbox,
  ConversationCreation,
  ConversationListChange,
  ConversationSearchAnswer,
  ConversationSearchRequest,
  ConversationUpdate,
  FileStreamUpdate,
  MessageToSend,
  ResponseStreamEvent,
  ShowOpenRequest,
  SystemInformation,
  WorkspaceTreeNode,
} from "./channelRecords.ts"
import { eventChannel as event, wrapBridgeProvider as request } from "./channels.ts"

/**
 * One object stands under `conversation`, `orvelConversation` and `agentConversation`, so a
 * provider given through one of them answers calls made through the others, and a later one
 * replaces it. Separate `request` calls with this name would each remember only their own
 * provider: two handlers could then both run for one message, while the caller kept just the first
 * answer. The name also appears in `LONG_BRIDGE_CALLS`, which lets a turn outlast the 30 seconds
 * granted to other calls; renaming it here alone would bring that limit back.
 */
const sendMessage = request<MessageToSend, BridgeAnswer>("chat.send.message")
/**
 * Carries the steps of every conversation to every subscriber, so a listener has to compare
 * `conversation_id` with the one it shows. Unlike a request, an event does not wait for anybody: a
 * step emitted while nobody listens is lost, hence a screen must subscribe before it sends the
 * message whose steps it wants. The object keeps no state, and subscribers under any of its three
 * entries hear the same steps. Those of `cron.response.stream` travel under another name and do
 * not arrive here.
 */
const responseStream = event<ResponseStreamEvent>("chat.response.stream")

/**
 * Entries without type arguments take and answer `unknown`, which also makes their argument
 * optional: `reset.invoke()` compiles, while `get.invoke()` lacks its `{ id }`. A caller can meet
 * two kinds of failure. A missing provider, a provider that throws or an answer that comes too
 * late rejects the promise; an entry typed `BridgeAnswer`, such as `stopStream`, may also resolve
 * with `success: false` and a text, so catching errors is not enough there. Of the requests in
 * this group only `sendMessage` is free of the 30-second limit. The same object is reachable as
 * `ipcBridge.conversation`.
 */
export const conversation = {
  create: request<ConversationCreation, LocalConversation>("create-conversation"),
  createWithConversation: request("create-conversation-with-conversation"),
  get: request<{ id: string }, LocalConversation | null>("get-conversation"),
  getAssociated: request<unknown, LocalConversation[]>("get-associated-conversation"),
  remove: request<{ id: string }, boolean>("remove-conversation"),
  update: request<ConversationUpdate, boolean>("update-conversation"),
  reset: request("reset-conversation"),
  warmup: request<{ conversation_id: string }, void>("conversation.warmup"),
  stopStream: request<{ conversation_id: string }, BridgeAnswer>("chat.stop.stream"),
  sendMessage,
  responseStream,
  turnCompleted: event<{ sessionId: string; status: string }>("conversation.turn.completed"),
  listChanged: event<ConversationListChange>("conversation.list-changed"),
  getWorkspace: request<{ conversation_id: string; path?: string }, WorkspaceTreeNode[]>(
    "conversation.get-workspace",
  ),
  responseSearchWorkspace: request<{ match?: unknown }, void>("conversation.response.search.workspace"),
  reloadContext: request("conversation.reload-context"),
  setConfig: request("conversation.set-config"),
}

/**
 * The channels by which pages ask for things without knowing who answers: a provider of the same page (`providers/`), or
 * nobody in this version, which the caller learns after a short wait.
 */
export const ipcBridge = {
  shell: {
    openExternal: request<string, void>("open-external"),
    checkToolInstalled: request("shell.check-tool-installed"),
  },
  conversation,
  orvelConversation: { sendMessage, responseStream },
  application: {
    restart: request<void, void>("restart-app"),
    openDevTools: request<void, void>("open-dev-tools"),
    systemInfo: request<void, SystemInformation>("system.info"),
    getPath: request("app.get-path"),
    updateInfo: request<unknown, BridgeAnswer>("system.update-info"),
    getZoomFactor: request<void, number>("app.get-zoom-factor"),
    setZoomFactor: request<{ factor: number }, number>("app.set-zoom-factor"),
    getStartOnBootStatus: request("app.get-start-on-boot-status"),
    setStartOnBoot: request("app.set-start-on-boot"),
    logStream: event<ApplicationLogEntry>("app.log-stream"),
  },
  update: {
    open: event("update.open"),
    check: request("update.check"),
    download: request("update.download"),
    downloadProgress: event("update.download.progress"),
  },
  autoUpdate: {
    check: request("auto-update.check"),
    download: request("auto-update.download"),
    quitAndInstall: request("auto-update.quit-and-install"),
    status: event("auto-update.status"),
  },
  starOffice: { detectUrl: request("star-office.detect-url") },
  dialog: { showOpen: request<ShowOpenRequest, string[] | undefined>("show-open") },
  fs: {
    getFileByDir: request("get-file-by-dir"),
    getImageBase64: request<{ projectId: string; path: string }, string>("get-image-base64"),
    fetchRemoteImage: request("fetch-remote-image"),
    readFile: request<{ projectId: string; path: string }, string>("read-file"),
    readFileBuffer: request("read-file-buffer"),
    createTempFile: request("create-temp-file"),
    createUploadFile: request("create-upload-file"),
    writeFile: request("write-file"),
    createZipFile: request("create-zip-file"),
    cancelZipFile: request("cancel-zip-file"),
    readBuiltinRule: request("read-builtin-rule"),
    readBuiltinSkill: request("read-builtin-skill"),
    readAssistantRule: request("read-assistant-rule"),
    writeAssistantRule: request("write-assistant-rule"),
    deleteAssistantRule: request("delete-assistant-rule"),
    readAssistantSkill: request("read-assistant-skill"),
    writeAssistantSkill: request("write-assistant-skill"),
    deleteAssistantSkill: request("delete-assistant-skill"),
    readSkillInfo: request("read-skill-info"),
    importSkill: request("import-skill"),
    scanForSkills: request("scan-for-skills"),
    detectCommonSkillPaths: request("detect-common-skill-paths"),
    getCustomExternalPaths: request("get-custom-external-paths"),
    removeCustomExternalPath: request("remove-custom-external-path"),
  },
  fileWatch: {
    start: request("file-watch-start"),
    stop: request("file-watch-stop"),
    stopAll: request("file-watch-stop-all"),
    fileChanged: event("file-changed"),
  },
  workspaceOfficeWatch: {
    scan: request<{ workspace?: string; conversationId: string }, { files: string[]; projectId: string }>(
      "workspace-office-watch-scan",
    ),
  },
  fileStream: { contentUpdate: event<FileStreamUpdate>("file-stream-content-update") },
  remoteAuth: {
    login: request<{ username: string; password: string }, BridgeAnswer<{ user: RemoteUser }>>(
      "remote-auth.login",
    ),
    register: request<{ email: string; password: string }, BridgeAnswer<{ user: RemoteUser | null }>>(
      "remote-auth.register",
    ),
    resendVerification: request<{ email?: string }, BridgeAnswer>("remote-auth.resend-verification"),
    logout: request<unknown, void>("remote-auth.logout"),
    status: request<unknown, { success: boolean; data: { user: RemoteUser | null } }>("remote-auth.status"),
    deleteAccount: request<unknown, BridgeAnswer<{ graceDays?: number }>>("remote-auth.delete-account"),
  },
  email: {
    listAccounts: request<void, BridgeAnswer<{ accounts: EmailAccountSummary[] }>>("email.list-accounts"),
    connectAccount: request<{ provider: string }, BridgeAnswer<{ account: ConnectedMailbox }>>(
      "email.connect-account",
    ),
    disconnectAccount: request<{ accountId: string }, BridgeAnswer>("email.disconnect-account"),
    list: request("email.list"),
    getMessage: request("email.get-message"),
    createDraft: request("email.create-draft"),
    sendDraft: request("email.send-draft"),
    sendNow: request("email.send-now"),
  },
  bedrock: { testConnection: request("bedrock.test-connection") },
  mode: {
    getModelList: request("mode.get-model-list"),
    saveModelConfig: request<unknown, BridgeAnswer>("mode.save-model-config"),
    getModelConfig: request<void, ModelRecord[]>("mode.get-model-config"),
    detectProtocol: request("mode.detect-protocol"),
  },
  agentConversation: {
    sendMessage,
    responseStream,
    getAvailableAgents: request<void, BridgeAnswer<{ backend: string }[]>>("acp.get-available-agents"),
    checkEnv: request("acp.check.env"),
  },
  mcpService: {
    getAgentConfigs: request("mcp.get-agent-configs"),
    testConnection: request("mcp.test-connection"),
    syncToAgents: request("mcp.sync-to-agents"),
    removeFromAgents: request("mcp.remove-from-agents"),
    checkOauthStatus: request("mcp.check-oauth-status"),
    loginOauth: request("mcp.login-oauth"),
    logoutOauth: request("mcp.logout-oauth"),
    getAuthenticatedServers: request("mcp.get-authenticated-servers"),
  },
  cronStreamConversation: { responseStream: event("cron.response.stream") },
  database: {
    getConversationMessages: request<
      { conversation_id: string; page?: number; pageSize?: number },
      unknown[]
    >("database.get-conversation-messages"),
    getUserConversations: request<{ page?: number; pageSize?: number } | void, LocalConversation[]>(
      "database.get-user-conversations",
    ),
    searchConversationMessages: request<ConversationSearchRequest, ConversationSearchAnswer>(
      "database.search-conversation-messages",
    ),
  },
  document: { convert: request("document.convert") },
  pptPreview: {
    start: request("ppt-preview.start"),
    stop: request("ppt-preview.stop"),
    status: event("ppt-preview.status"),
  },
  wordPreview: {
    start: request("word-preview.start"),
    stop: request("word-preview.stop"),
    status: event("word-preview.status"),
  },
  excelPreview: {
    start: request("excel-preview.start"),
    stop: request("excel-preview.stop"),
    status: event("excel-preview.status"),
  },
  systemSettings: {
    getCloseToTray: request<void, boolean>("system-settings:get-close-to-tray"),
    setCloseToTray: request<{ enabled: boolean }, void>("system-settings:set-close-to-tray"),
    getNotificationEnabled: request<void, boolean>("system-settings:get-notification-enabled"),
    setNotificationEnabled: request<{ enabled: boolean }, void>("system-settings:set-notification-enabled"),
    changeLanguage: request<unknown, void>("system-settings:change-language"),
    languageChanged: event("system-settings:language-changed"),
    getSaveUploadToWorkspace: request<void, boolean>("system-settings:get-save-upload-to-workspace"),
    setSaveUploadToWorkspace: request<{ enabled: boolean }, void>(
      "system-settings:set-save-upload-to-workspace",
    ),
    getAutoPreviewOfficeFiles: request<void, boolean>("system-settings:get-auto-preview-office-files"),
    setAutoPreviewOfficeFiles: request<{ enabled: boolean }, void>(
      "system-settings:set-auto-preview-office-files",
    ),
  },
  notification: { show: request("notification.show") },
  task: {
    stopAll: request("task.stop-all"),
    getRunningCount: request<void, { success: true; count: number }>("task.get-running-count"),
  },
  extensions: {
    getThemes: request<void, never[]>("extensions.get-themes"),
    getLoadedExtensions: request<void, never[]>("extensions.get-loaded-extensions"),
    getAssistants: request<void, never[]>("extensions.get-assistants"),
    getAgents: request<void, never[]>("extensions.get-agents"),
    getAcpAdapters: request("extensions.get-acp-adapters"),
    getMcpServers: request<void, never[]>("extensions.get-mcp-servers"),
    getSkills: request<void, never[]>("extensions.get-skills"),
    getWebuiContributions: request("extensions.get-webui-contributions"),
    enable: request("extensions.enable"),
    disable: request("extensions.disable"),
    getPermissions: request("extensions.get-permissions"),
    getRiskLevel: request("extensions.get-risk-level"),
  },
  hub: {
    getExtensionList: request("hub.get-extension-list"),
    install: request("hub.install"),
    uninstall: request("hub.uninstall"),
    retryInstall: request("hub.retry-install"),
    checkUpdates: request("hub.check-updates"),
    update: request("hub.update"),
    stateChanged: event("hub.state-changed"),
  },
}
