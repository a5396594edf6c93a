import { createContext, use, useState } from "react"

export interface QueryParameters {
  search: string
  /** Writes one parameter into the address, in place of the present one. */
  choisir(name: string, value: string): void
}

/** The query of the page on screen, given by the project bar around it. */
export const QueryParametersContext = createContext<QueryParameters | null>(null)

function allowedValue<Value extends string>(
  query: string,
  name: string,
  byDefault: Value,
  allowed: readonly Value[],
): Value {
  const value = new URLSearchParams(query).get(name) as Value | null
  return value !== null && allowed.includes(value) ? value : byDefault
}

/** A choice of the page, such as its tab, kept in its address. */
export function useQueryParamState<Value extends string>(
  name: string,
  byDefault: Value,
  allowed: readonly Value[],
): [Value, (value: Value) => void] {
  const framed = use(QueryParametersContext)
  // Outside the bar the address only says where to begin.
  const [own, setOwn] = useState(() =>
    allowedValue(window.location.hash.split("?")[1] ?? "", name, byDefault, allowed),
  )
  if (!framed) return [own, setOwn]
  return [
    allowedValue(framed.search, name, byDefault, allowed),
    (value: Value) => framed.choisir(name, value),
  ]
}
