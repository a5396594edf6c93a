/**
 * English texts for the signed-in account, from logging out to deletion and its confirmation.
 * `{{days}}` is the delay between disabling the account and erasing its data.
 */
export const account = {
  title: "Account",
  signedInAs: "Signed in as {{username}}",
  logout: "Log out",
  deleteTitle: "Delete the account",
  deleteDesc: "Your account and its online data are deleted.",
  delete: "Delete my account",
  deleteConfirmTitle: "Delete your account?",
  deleteConfirmContent: "You will no longer be able to sign in with this account.",
  deleteConfirmOk: "Delete the account",
  deleteSuccess: "Account disabled. Its data will be erased in {{days}} days.",
  deleteFailed: "The account could not be deleted",
}
