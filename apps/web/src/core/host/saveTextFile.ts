/** Time for the browser to begin reading the file. */
const RELEASE_MS = 10_000

/** Offers a text that was made on this device as a download. */
export function saveTextFile(name: string, text: string, type = 'text/plain'): void {
  const address = URL.createObjectURL(new Blob([text], { type: `${type};charset=utf-8` }))
  const link = Object.assign(document.createElement('a'), { href: address, download: name })
  link.click()
  setTimeout(() => URL.revokeObjectURL(address), RELEASE_MS)
}
