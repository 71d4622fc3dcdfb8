import { IconButton, isCompactBreakpoint, useBreakpoint } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { useSessionStore } from '../core/account/session'
import { isTabRootRoute, openDrawer, useDrawerStore } from '../core/frame/layoutState'
import { historyIndex, previousAddress } from '../core/routes/historyAddresses'
import { mobileBackPath } from './mobileBackPath'

/** The back button on phones, and the button for the navigation drawer wherever that is hidden. */
export function MobileNavButtons({ menu = true }: { menu?: boolean }) {
  const { t } = useTranslation('mobile')
  const breakpoint = useBreakpoint()
  const { pathname, search } = useLocation()
  const ownUsername = useSessionStore((state) => state.me?.username)
  const navigate = useNavigate()
  if (!isCompactBreakpoint(breakpoint)) return null

  const isNestedOnPhone = breakpoint === 'mobile' && !isTabRootRoute(pathname, ownUsername)
  const goBack = () => {
    const target = mobileBackPath(pathname + search)
    const isFirst = historyIndex() === 0
    // The browser's Back must not return to the page that was left this way.
    if (!isFirst && (!target || target === previousAddress())) navigate(-1)
    else navigate(target ?? '/home', { replace: !isFirst })
  }
  if (isNestedOnPhone) return <IconButton icon="back" label={t('nav.back')} onClick={goBack} />
  return menu && <NavMenuButton />
}

/** Opens the navigation drawer. For pages that need it on phones, where a back button has taken its place. */
export function NavMenuButton() {
  const { t } = useTranslation('mobile')
  const isDrawerOpen = useDrawerStore((state) => state.open)
  return (
    <IconButton
      icon="menu"
      label={t('nav.openMenu')}
      aria-haspopup="dialog"
      aria-expanded={isDrawerOpen}
      aria-controls="shell-nav"
      onClick={openDrawer}
    />
  )
}
