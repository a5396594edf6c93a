/*
 * Shows the discussions page of a project, with a button that opens a new discussion and a list of
 * the existing ones. The project id comes from the address and its name from the loaded projects.
 * A hook creates the conversation, guards against double clicks and then moves to the new
 * conversation.
 */
import { MessagesSquare } from "lucide-react"
import { useRef, useState } from "react"
import { useNavigate, useParams } from "react-router"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { setActiveProject } from "#interface/foundation/projects/activeProject.ts"
import { useProjects } from "#interface/frame/projects/ProjectsProvider.tsx"
import { ProjectHistory } from "../list/ProjectHistory.tsx"
import "./discussions.css"

/** The way into the discussions of a project: a new one, or one of those it has. */
export default function ProjectDiscussionsPage() {
  const { id = "" } = useParams()
  // Undefined while the projects are not there or don't include this id; the heading and the new
  // discussion then use a general word.
  const name = useProjects()?.projets.find((project) => project.id === id)?.name
  const { isCreating, error, create } = useNewDiscussion(id, name)
  return (
    <div className="discussions">
      <div className="discussions-main">
        <header>
          <p className="frame-overline">{name ?? "Projet"}</p>
          <h1>Discussions</h1>
        </header>
        <div className="discussions-welcome">
          <span className="discussions-mark" aria-hidden>
            <MessagesSquare size={26} strokeWidth={1.5} />
          </span>
          <h2>Un échange pour faire avancer le projet</h2>
          <p>
            Analysez vos documents, posez vos questions et préparez vos livrables. Retrouvez les échanges de
            ce projet dans la liste à droite.
          </p>
          <button
            type="button"
            className="frame-button frame-button-primary"
            disabled={isCreating}
            onClick={() => void create()}
          >
            {isCreating ? "Ouverture…" : "+ Nouvelle discussion"}
          </button>
          {error && (
            <p role="alert" className="discussions-error">
              {error}
            </p>
          )}
        </div>
      </div>
      <aside className="discussions-list" aria-label="Discussions du projet">
        <h2>Discussions du projet</h2>
        <div className="discussions-scroll">
          <ProjectHistory key={id} projectId={id} />
        </div>
      </aside>
    </div>
  )
}

/**
 * The default applies when the name is undefined, which gives "Discussion — projet".
 */
function useNewDiscussion(projectId: string, projectName = "projet") {
  const navigate = useNavigate()
  const [isCreating, setCreating] = useState(false)
  const [error, setError] = useState("")
  // The second of two quick clicks comes before the button is drawn as disabled.
  const isRunning = useRef(false)

  async function create() {
    // State set by the first click shows up at the next render, while the ref changes at once. A
    // second call in between stops here and creates no second conversation.
    if (isRunning.current) return
    isRunning.current = true
    setCreating(true)
    // Takes away the message of an earlier attempt before the new one starts.
    setError("")
    try {
      // First: the new conversation joins the window's active project.
      setActiveProject(projectId)
      const { id } = await conversation.create.invoke({ name: `Discussion — ${projectName}` })
      // After a success neither flag is reset: the button stays disabled until the page is left,
      // so a click during the navigation creates nothing more. The id is encoded because it
      // becomes one segment of the address.
      void navigate(`/conversation/${encodeURIComponent(id)}`)
    } catch {
      // A failure to set the project or to create the conversation ends here, and both flags are
      // released so that the user can try again.
      setError("La discussion n’a pas pu être créée. Réessayez.")
      setCreating(false)
      isRunning.current = false
    }
  }
  return { isCreating, error, create }
}
