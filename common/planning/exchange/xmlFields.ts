import { parseXml, XmlElement } from "@rgrove/parse-xml"

/** The root of a document; throws when the text is no well-formed one. */
export function readXml(text: string): XmlFields {
  try {
    return new XmlFields(parseXml(text).root!)
  } catch (cause) {
    throw new Error("Ce fichier XML est illisible.", { cause })
  }
}

/** An element and its direct children, by name without its namespace prefix. */
export class XmlFields {
  readonly #element: XmlElement
  #children: Map<string, XmlFields[]> | undefined

  constructor(element: XmlElement) {
    this.#element = element
  }

  get nom(): string {
    const { name } = this.#element
    return name.slice(name.indexOf(":") + 1)
  }

  /** Trimmed text of the element itself. */
  get texte(): string {
    return this.#element.text.trim()
  }

  /** XML writes a yes as "1" or "true". */
  get estVrai(): boolean {
    return this.texte === "1" || this.texte === "true"
  }

  all(name: string): readonly XmlFields[] {
    this.#children ??= Map.groupBy(
      this.#element.children
        .filter((child) => child instanceof XmlElement)
        .map((child) => new XmlFields(child)),
      (child) => child.nom,
    )
    return this.#children.get(name) ?? []
  }

  /** The first child of that name, an empty one when there is none. */
  one(name: string): XmlFields {
    return this.all(name)[0] ?? NOTHING
  }
}

const NOTHING = new XmlFields(new XmlElement(""))
