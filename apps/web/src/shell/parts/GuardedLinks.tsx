import { LinkGuardProvider } from '@kelva/ui'
import { type ReactNode, useEffect } from 'react'
import { useLocation } from 'react-router'
import { lazyComponent } from '../../core/frame/lazyCode'
import { guardLink, useLinkGuard } from './linkGuard'

const LinkGuardDialog = lazyComponent(
  () => import('./LinkGuardDialog').then((module) => module.LinkGuardDialog),
  ['chat'],
)

/** Wraps pages with links that people wrote, and shows the question that may come before one is opened. */
export function GuardedLinks({ children }: { children: ReactNode }) {
  const { url, close } = useLinkGuard()
  const { pathname } = useLocation()
  // The question belongs to the page on which the link was pressed.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page is the reason to close.
  useEffect(() => close, [pathname, close])
  return (
    <LinkGuardProvider value={guardLink}>
      {children}
      <LinkGuardDialog url={url} open={url !== null} onOpenChange={close} />
    </LinkGuardProvider>
  )
}
