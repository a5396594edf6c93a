import { WhatsAppOutlined } from "@ant-design/icons"
import { message } from "antd"
import { openExternal } from "./openExternal.ts"
import { SUPPORT, supportChatUrl } from "./support.ts"

const TITLE = "Me contacter sur WhatsApp"

/** Absent when the deployment has nobody to write to. */
export function ContactLink({ collapsed }: { collapsed: boolean }) {
  const [messages, holder] = message.useMessage()
  const address = supportChatUrl()
  if (!address) return null

  const open = () =>
    openExternal(address).catch(() =>
      messages.error(
        `La conversation WhatsApp n’a pas pu s’ouvrir. Vous pouvez appeler le ${SUPPORT.phone}.`,
      ),
    )

  return (
    <>
      {holder}
      <a
        href={address}
        title={TITLE}
        aria-label={TITLE}
        onClick={(event) => {
          event.preventDefault()
          void open()
        }}
      >
        <WhatsAppOutlined /> {!collapsed && TITLE}
      </a>
    </>
  )
}
