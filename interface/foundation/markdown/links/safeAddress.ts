const FOLLOWED_SCHEMES = ["http", "https", "mailto", "tel"]

/** The address of a link as it may be followed: one that would run a script in the page is none. */
export function safeAddress(address: string): string | undefined {
  const written = address.replace(/^file:\/\//i, "")
  // Browsers skip blanks and control characters before and within the scheme.
  const scheme = /^([^/?#]*?):/.exec(written.replace(/[\0-\x20]/g, ""))?.[1]
  const isFollowed = scheme === undefined || FOLLOWED_SCHEMES.includes(scheme.toLowerCase())
  return (isFollowed && written) || undefined
}
