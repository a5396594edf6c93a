import { parseXml, XmlElement } from "@rgrove/parse-xml"

/** The direct children of an element, by name without its namespace prefix. */
export interface XmlFields {
  nom: string
  all: (name: string) => XmlFields[]
  /** The first child of that name, an empty one when there is none. */
  one: (name: string) => XmlFields
  /** Trimmed text of the element itself. */
  texte: string
}

/** The root of a document; throws when the text is no well-formed one. */
export function readXml(text: string): XmlFields {
  try {
    return fieldsOf(parseXml(text).root!)
  } catch (cause) {
    throw new Error("Ce fichier XML est illisible.", { cause })
  }
}

const NOTHING = new XmlElement("")

function fieldsOf(element: XmlElement): XmlFields {
  let children: Map<string, XmlElement[]> | undefined
  const named = (name: string) => {
    children ??= Map.groupBy(
      element.children.filter((child) => child instanceof XmlElement),
      (child) => localName(child),
    )
    return children.get(name) ?? []
  }
  return {
    nom: localName(element),
    all: (name) => named(name).map(fieldsOf),
    one: (name) => fieldsOf(named(name)[0] ?? NOTHING),
    get texte() {
      return element.text.trim()
    },
  }
}

function localName({ name }: XmlElement): string {
  return name.slice(name.indexOf(":") + 1)
}
