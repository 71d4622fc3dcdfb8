/** An address that somebody else wrote, as a link may use it: over https, or not at all. */
export function webLink(address: string | null | undefined): string | undefined {
  if (address && URL.canParse(address) && new URL(address).protocol === 'https:') return address
}
