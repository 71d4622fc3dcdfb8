const RELOADED_AT_KEY = 'kelva:stale-chunk-reload'
const RELOAD_PAUSE_MS = 60_000
/** If the page is still here after this time, the user chose to keep unsaved changes, or the network is gone. */
const LONGEST_RELOAD_MS = 10_000

/** For this long after somebody has left, missing code means nothing: leaving a page cancels what it still loads. */
const LEAVING_MS = 5000

/** How long a page's failed load is remembered, so that the rendering that waited for it gets the error. */
export const FAILURE_STANDS_MS = 1000

const LONGEST_ANSWER_MS = 5000

/** The code of a page could not be loaded; everything around it works. */
export class PageLoadError extends Error {
  override name = 'PageLoadError'

  constructor(
    cause: unknown,
    /** Nothing can be loaded, so the page may be there as soon as the server is. */
    readonly isServerAway: boolean,
  ) {
    super('A page could not be loaded', { cause })
  }
}

let reload: Promise<void> | null = null
let quietLoads = 0

/**
 * After a release, an open page asks for code that is gone; a reload brings the new version. At most one a minute, so
 * that a server in trouble is not met with endless reloads. Returns the function that removes the guard.
 */
export function reloadOnStaleChunk(page: Window = window): () => void {
  let leftAt = Number.NEGATIVE_INFINITY
  const leave = () => {
    leftAt = Date.now()
  }
  const guard = () => {
    // Without a network everything is missing, and a reload would leave nothing of the page.
    if (!page.navigator.onLine || quietLoads > 0) return
    const now = Date.now()
    if (now - leftAt < LEAVING_MS) {
      // The failure shows only if the page stays after all, as for a download.
      reload = new Promise((resolve) => setTimeout(resolve, LEAVING_MS))
      return
    }
    if (now - lastReload(page) < RELOAD_PAUSE_MS || !rememberReload(page, now)) return
    reload = reloadIfServed(page)
  }
  page.addEventListener('vite:preloadError', guard)
  page.addEventListener('beforeunload', leave)
  return () => {
    page.removeEventListener('vite:preloadError', guard)
    page.removeEventListener('beforeunload', leave)
  }
}

/** While the server is away, a reload would leave nothing of the page. */
async function reloadIfServed(page: Window): Promise<void> {
  if (!(await isServerThere(page))) return void rememberReload(page, 0)
  page.location.reload()
  await new Promise((resolve) => setTimeout(resolve, LONGEST_RELOAD_MS))
}

export async function isServerThere(page: Window = window): Promise<boolean> {
  if (!page.navigator.onLine) return false
  const signal = AbortSignal.timeout(LONGEST_ANSWER_MS)
  const answer = await fetch(page.location.href, { method: 'HEAD', cache: 'no-store', signal }).catch(() => null)
  return answer !== null && answer.status < 500
}

/** Loads again what failed before and nobody has just asked for: the page must not reload under the user's hands for it. */
export async function loadQuietly<Loaded>(load: () => Promise<Loaded>): Promise<Loaded> {
  quietLoads += 1
  try {
    return await load()
  } finally {
    quietLoads -= 1
  }
}

/** Prevents reloads while something runs that they would end, such as a call. Returns the function that ends this. */
export function keepFromReloading(): () => void {
  quietLoads += 1
  let isKept = true
  return () => {
    if (isKept) quietLoads -= 1
    isKept = false
  }
}

/** Delays the error of a load while the page reloads because of it; an error page would only flash up. */
export async function failAfterReload<Loaded>(loading: Promise<Loaded>): Promise<Loaded> {
  try {
    return await loading
  } catch (cause) {
    await reload
    throw new PageLoadError(cause, !(await isServerThere()))
  }
}

function lastReload(page: Window): number {
  try {
    return Number(page.sessionStorage.getItem(RELOADED_AT_KEY)) || 0
  } catch {
    return 0
  }
}

/** False without working storage: nothing else survives a reload, so the page then shows the failure instead. */
function rememberReload(page: Window, now: number): boolean {
  try {
    page.sessionStorage.setItem(RELOADED_AT_KEY, String(now))
    return true
  } catch {
    return false
  }
}
