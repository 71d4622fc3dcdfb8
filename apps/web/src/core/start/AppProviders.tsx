import { LinkProvider, ThemeProvider, ToastProvider, TooltipProvider, UiLocaleProvider } from '@kelva/ui'
import type { ComponentProps, ReactNode } from 'react'
import { Link } from 'react-router'
import { usePrefsStore } from '../account/prefs'
import { useLanguage } from '../texts/i18n'
import { PwaUpdateToastHost } from './PwaUpdateToast'

const renderLink: ComponentProps<typeof LinkProvider>['renderLink'] = ({ href, ...rest }) => (
  <Link to={href} {...rest} />
)

/** The providers around every screen. */
export function AppProviders({ children }: { children: ReactNode }) {
  const { theme, motion, setTheme, setMotion } = usePrefsStore()
  return (
    <ThemeProvider preference={theme} motion={motion} onPreferenceChange={setTheme} onMotionChange={setMotion}>
      <UiLocaleProvider locale={useLanguage()}>
        <TooltipProvider>
          <ToastProvider>
            <LinkProvider renderLink={renderLink}>
              {children}
              <PwaUpdateToastHost />
            </LinkProvider>
          </ToastProvider>
        </TooltipProvider>
      </UiLocaleProvider>
    </ThemeProvider>
  )
}
