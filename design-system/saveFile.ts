/** Time for the browser to begin reading the file. */
const RELEASE_MS = 10_000

/**
 * Saves a file under its name. Browsers save another server's file only if that server says so, and otherwise show it in
 * place of the page, so it is fetched first. What cannot be fetched opens beside the page, and so does every file in the
 * phone apps, whose pages save nothing.
 */
export async function saveFile(href: string, name?: string): Promise<void> {
  const { origin, pathname } = new URL(href, location.href)
  const link = Object.assign(document.createElement('a'), { href, rel: 'noopener noreferrer' })
  link.download = name ?? pathname.slice(pathname.lastIndexOf('/') + 1)
  if (origin !== location.origin) {
    const answer = document.documentElement.dataset.app ? null : await fetch(href).catch(() => null)
    if (answer?.ok) {
      link.href = URL.createObjectURL(await answer.blob())
      setTimeout(() => URL.revokeObjectURL(link.href), RELEASE_MS)
    } else link.target = '_blank'
  }
  link.click()
}
