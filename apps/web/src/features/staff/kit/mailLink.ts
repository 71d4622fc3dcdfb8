const UNSAFE_IN_ADDRESS = /[^A-Za-z0-9@._+-]/gu

/**
 * Opens the mail program. Addresses come from forms that strangers fill in, and the part before the "@" may legally hold
 * what a mail link takes for further recipients.
 */
export function mailLink(address: string, subject?: string): string {
  const to = address.toWellFormed().replace(UNSAFE_IN_ADDRESS, encodeURIComponent)
  return `mailto:${to}${subject === undefined ? '' : `?subject=${encodeURIComponent(subject.toWellFormed())}`}`
}
