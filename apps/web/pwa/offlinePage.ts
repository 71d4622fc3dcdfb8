/** The script of the page that stands in while there is no network, or no server. It speaks the language of the application. */
type OfflineTexts = Record<'heading' | 'body' | 'retry' | 'checking' | 'stillOffline', string>

const LOOK_AGAIN_MS = 5000

declare const __OFFLINE_TEXTS__: Record<'tr' | 'en', OfflineTexts>

function storedLanguage(): 'tr' | 'en' {
  try {
    return localStorage.getItem('kelva.locale') === 'en' ? 'en' : 'tr'
  } catch {
    return 'tr'
  }
}

const language = storedLanguage()
const texts = __OFFLINE_TEXTS__[language]

function write(id: string, text: string): void {
  const element = document.getElementById(id)
  if (element) element.textContent = text
}

document.documentElement.lang = language
document.title = `KELVA · ${texts.heading}`
for (const id of ['heading', 'body', 'retry'] as const) write(id, texts[id])

async function comeBack(): Promise<void> {
  const { status } = await fetch(location.href, { cache: 'reload' })
  if (status >= 500) throw new Error('The server is not ready')
  location.reload()
}

async function retry(): Promise<void> {
  write('status', texts.checking)
  await comeBack().catch(() => write('status', texts.stillOffline))
}

document.getElementById('retry')?.addEventListener('click', retry)
window.addEventListener('online', retry)
// No event tells that a server is back.
setInterval(() => void comeBack().catch(() => {}), LOOK_AGAIN_MS)
