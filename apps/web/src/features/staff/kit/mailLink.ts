const UNSAFE_IN_ADDRESS = /[^A-Za-z0-9@._+-]/gu

/**
 * Opens the mail program. The addresses come from public forms, and the part before the "@" may legally contain
 * characters that add recipients to a mail link.
 */
export function mailLink(address: string, subject?: string): string {
  const to = address.toWellFormed().replace(UNSAFE_IN_ADDRESS, encodeURIComponent)
  return `mailto:${to}${subject === undefined ? '' : `?subject=${encodeURIComponent(subject.toWellFormed())}`}`
}
