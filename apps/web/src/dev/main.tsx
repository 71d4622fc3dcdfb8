import '@kelva/ui/styles.css'
import '../core/start/page.css'
import { loadUiEnglish } from '@kelva/ui'
import { StrictMode, Suspense } from 'react'
import { createRoot } from 'react-dom/client'
import { MemoryRouter } from 'react-router'
import { BootSpinner } from '../core/routes/placeholders'
import { DevUiPage } from '../core/routes/routeTable'
import { AppProviders } from '../core/start/AppProviders'
import { currentLanguage, i18nReady } from '../core/texts/i18n'

/** The entry of `dev.html`: the gallery as the development server shows it. The build has no such page. */

const kitTexts = currentLanguage() === 'en' ? loadUiEnglish('en').catch(() => {}) : null

const container = document.getElementById('root')!
const root = createRoot(container, {
  // A component that fails while it is drawn takes the whole page with it. The next change of the code brings it back.
  onUncaughtError(error, { componentStack }) {
    reportError(error)
    const report = document.createElement('pre')
    report.textContent = `${error}\n${componentStack}`
    container.replaceChildren(report)
  },
})

void Promise.all([i18nReady, kitTexts]).then(() =>
  root.render(
    <StrictMode>
      {/* Links inside of the stories lead nowhere, and the address stays the gallery's. */}
      <MemoryRouter>
        <AppProviders>
          <Suspense fallback={<BootSpinner />}>
            <DevUiPage />
          </Suspense>
        </AppProviders>
      </MemoryRouter>
    </StrictMode>,
  ),
)
