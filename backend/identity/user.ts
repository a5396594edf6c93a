export interface User {
  id: string
  /** The firm whose records the user works on. */
  tenant: string
  name: string
  email: string
  /** May change what belongs to the whole firm. */
  isAdministrator: boolean
}

/** Without the identity service, the person at the machine owns everything on it. */
export const LOCAL_OWNER: User = {
  id: "local-owner",
  tenant: "local",
  name: "",
  email: "",
  isAdministrator: true,
}
