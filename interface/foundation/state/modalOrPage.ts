import { createContext, useContext } from "react"

const ModalOrPageContext = createContext<"modal" | "page">("modal")

/** Says that the settings screens inside are drawn as pages. */
export const ModalOrPageProvider = ModalOrPageContext

/** Whether a settings screen is drawn in a modal window or as a page. */
export function useModalOrPage(): "modal" | "page" {
  return useContext(ModalOrPageContext)
}
