/*
 * Implements the sign-in service by sending each request over the desktop bridge. Answers and
 * thrown errors are both turned into the results the pages expect, so a failed bridge call does
 * not reject.
 */
import { ipcBridge } from "../bridge/ipcBridge.ts"
import { NETWORK_ERROR, type SignInService } from "./signInService.ts"

const { remoteAuth } = ipcBridge

export const desktopSignIn: SignInService = {
  async currentUser() {
    const answer = await remoteAuth.status.invoke({}).catch(() => undefined)
    // A failed call and a refusal both read as nobody signed in.
    return answer?.success ? answer.data.user : null
  },

  async login({ username, password }) {
    try {
      const answer = await remoteAuth.login.invoke({ username, password })
      if (answer.success) return { success: true, user: answer.data.user }
      const message = answer.msg || "Login failed"
      // The bridge gives only a text, so the code is guessed from its wording: "Invalid password"
      // becomes invalidCredentials.
      return { success: false, message, code: /invalid/i.test(message) ? "invalidCredentials" : "unknown" }
    } catch (error) {
      console.error("Login error:", error)
      return NETWORK_ERROR
    }
  },

  async register(registration) {
    try {
      const answer = await remoteAuth.register.invoke(registration)
      if (answer.success) return { success: true, emailVerified: answer.data.user?.emailVerified === true }
      // Here "Email already exists" becomes invalidCredentials, which the registration page words
      // as an address already taken.
      const message = answer.msg || "Registration failed"
      return {
        success: false,
        message,
        code: /taken|exist/i.test(message) ? "invalidCredentials" : "unknown",
      }
    } catch (error) {
      console.error("Registration error:", error)
      return NETWORK_ERROR
    }
  },

  async resendVerification() {
    try {
      const answer = await remoteAuth.resendVerification.invoke({})
      return answer.success ? { success: true } : { success: false, message: answer.msg }
    } catch {
      return { success: false, message: "Network error" }
    }
  },

  async logout() {
    // A failure is swallowed, so callers cannot tell whether the logout went through.
    await remoteAuth.logout.invoke({}).catch(() => undefined)
  },

  async deleteAccount() {
    const answer = await remoteAuth.deleteAccount.invoke({}).catch(() => undefined)
    if (answer?.success) return { success: true, graceDays: answer.data.graceDays }
    // Covers a thrown call, which leaves no answer, as well as an empty message.
    return { success: false, message: answer?.msg || "Account deletion failed" }
  },
}
