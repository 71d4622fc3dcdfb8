import { lazy, Suspense, useLayoutEffect } from 'react'
import { useSessionStore } from '../core/account/session'
import { openPalette } from '../core/frame/shellStores'
import { desktopBridge } from '../core/host/config'
import { useDesktopUpdate, useDesktopWindow, useScreenPicker } from './desktop/hostState'
import { TitleBar, type TitleBarProps } from './desktop/TitleBar'
import './desktop/frame.css'

const ScreenPicker = lazy(() => import('./desktop/ScreenPicker').then((module) => ({ default: module.ScreenPicker })))

const PLATFORMS: Record<string, TitleBarProps['platform']> = { darwin: 'mac', linux: 'linux' }

/** The desktop host's window around the page: its title bar, and the choice of a screen to share. */
export function DesktopFrame() {
  const { maximized, canGoBack, canGoForward } = useDesktopWindow()
  const hasUpdate = useDesktopUpdate(({ state }) => state?.phase === 'downloaded')
  const isSignedIn = useSessionStore((state) => state.status === 'authenticated')
  const isPicking = useScreenPicker((state) => state.open)

  useLayoutEffect(() => {
    const root = document.documentElement
    root.toggleAttribute('data-desktop-frame', true)
    return () => void root.toggleAttribute('data-desktop-frame', false)
  }, [])

  if (!desktopBridge) return null
  const { window, updates, platform } = desktopBridge
  return (
    <>
      <div className="desktop-frame qv-root" data-anon={isSignedIn ? undefined : ''}>
        <TitleBar
          className="desktop-titlebar"
          platform={PLATFORMS[platform] ?? 'windows'}
          maximized={maximized}
          canGoBack={canGoBack}
          canGoForward={canGoForward}
          onBack={() => window.goBack()}
          onForward={() => window.goForward()}
          onSearch={() => isSignedIn && openPalette()}
          update={hasUpdate}
          onUpdate={() => updates.install()}
          onMinimize={() => window.minimize()}
          onMaximize={() => window.maximize()}
          onClose={() => window.close()}
        />
      </div>
      {isPicking && (
        <Suspense>
          <ScreenPicker />
        </Suspense>
      )}
    </>
  )
}
