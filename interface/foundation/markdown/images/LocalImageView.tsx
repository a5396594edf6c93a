import clsx from "clsx"
import { LoaderCircle } from "lucide-react"
import { useEffect, useState } from "react"
import { projectImageOrNull } from "../../files/projectImages.ts"
import { createContextStore } from "../../state/createContextStore.tsx"
import { localImagePath } from "./joinProjectPath.ts"

/** The folder that relative paths start from, and the project that may read its files. */
export interface LocalImageFolder {
  root: string
  projectId?: string
}

const [useLocalImage, Provider, useUpdateLocalImage] = createContextStore<LocalImageFolder>({ root: "" })

interface LocalImageViewProps {
  src: string
  alt?: string
  className?: string
}

/** An image of the project's folders. One that can't be read leaves its description in its place. */
function ProjectImage({ src, alt, className }: LocalImageViewProps) {
  const { root, projectId } = useLocalImage()
  const chemin = localImagePath(root, src)
  const [read, setRead] = useState<{ projectId?: string; chemin: string; address: string | null }>()

  useEffect(() => {
    let isCurrent = true
    void projectImageOrNull({ projectId, chemin }).then((address) => {
      if (isCurrent) setRead({ projectId, chemin, address })
    })
    return () => {
      isCurrent = false
    }
  }, [projectId, chemin])

  const isRead = read?.projectId === projectId && read?.chemin === chemin
  if (isRead && read.address) return <img src={read.address} alt={alt} className={className} />
  if (isRead) return <span className={clsx("image-missing", className)}>{alt}</span>
  return (
    <span className="image-loading">
      <LoaderCircle size={14} className="loading" />
      {alt}
    </span>
  )
}

export const LocalImageView = Object.assign(ProjectImage, { Provider, useUpdateLocalImage })
