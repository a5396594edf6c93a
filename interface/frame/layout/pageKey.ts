/** Names the page of an address, whatever its tabs: the parameters left out are choices within the page. */
export function pageKey(path: string, query: string): string {
  const parameters = new URLSearchParams(query)
  for (const name of ["vue", "type", "onglet"]) parameters.delete(name)
  return `${path}?${parameters}`
}
