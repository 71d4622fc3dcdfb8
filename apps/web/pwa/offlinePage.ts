/** The script of the page that stands in while there is no network. It speaks the language of the application. */
type OfflineTexts = Record<'heading' | 'body' | 'retry' | 'checking' | 'stillOffline', string>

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

async function retry(): Promise<void> {
  write('status', texts.checking)
  try {
    await fetch(location.href, { cache: 'reload' })
    location.reload()
  } catch {
    write('status', texts.stillOffline)
  }
}

document.getElementById('retry')?.addEventListener('click', retry)
window.addEventListener('online', retry)
