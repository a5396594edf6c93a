/**
 * Holds the English texts for connecting, listing and disconnecting email accounts. Gmail has two
 * separate connections, one for Mail and one for the agent, each with its own button text.
 * `{{provider}}`, `{{address}}` and `{{when}}` are filled in by the callers, so renaming one here
 * would leave it unfilled.
 */
export const email = {
  title: "Email accounts",
  subtitle:
    "Connect Gmail for Mail and Gmail for the agent separately. Allow the agent to search and read emails and prepare drafts. Sending still requires your confirmation.",
  connectGmail: "Connect Gmail for Mail",
  connectOutlook: "Connect Outlook",
  connectSuccess: "{{provider}} account {{address}} connected.",
  disconnect: "Disconnect",
  disconnected: "Account disconnected.",
  disconnectConfirmTitle: "Disconnect this account?",
  disconnectConfirmBody:
    "This connection to {{address}} will be removed from this device. Your other connections remain available. To revoke access at the provider, use your Google or Microsoft account settings.",
  empty: 'No email accounts connected yet. Click "Connect Gmail" or "Connect Outlook" above.',
  lastRefreshed: "Last token refresh: {{when}}",
  connectedOn: "Connected on {{when}}",
  loadFailed: "Failed to load accounts",
  connectFailed: "Failed to connect {{provider}}",
  disconnectFailed: "Failed to disconnect",
  connectGmailAgent: "Connect Gmail for the agent",
}
