/** Opens an address outside the application: the desktop process hands it to the system's browser. */
export async function openExternal(address: string): Promise<void> {
  if (address) window.open(address, "_blank", "noopener,noreferrer")
}
