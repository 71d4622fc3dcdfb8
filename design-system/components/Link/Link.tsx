import {
  type ComponentPropsWithRef,
  createContext,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useContext,
} from 'react'

export type LinkProps = ComponentPropsWithRef<'a'> & { [data: `data-${string}`]: string | undefined }
/** Draws a link. The application gives one that knows its router. */
export type RenderLink = (props: LinkProps & { href: string }) => ReactNode

/** Called before a link that somebody else wrote is followed. */
export type GuardLink = (event: MouseEvent<HTMLAnchorElement>) => void

const plainAnchor: RenderLink = (props) => <a {...props} />

const LinkContext = createContext<RenderLink>(plainAnchor)
const GuardContext = createContext<GuardLink | undefined>(undefined)

export const LinkGuardProvider = GuardContext.Provider

export function LinkProvider({ renderLink, children }: { renderLink: RenderLink; children?: ReactNode }) {
  return <LinkContext.Provider value={renderLink}>{children}</LinkContext.Provider>
}

/**
 * A link to an outside page, with an address that people wrote. Its text may say anything, so the application checks it
 * before it is followed; the other page does not learn where the visitor came from.
 */
export function ForeignLink(props: LinkProps & { href: string }) {
  const guard = useContext(GuardContext)
  const way = { target: '_blank', rel: 'noopener noreferrer ugc', onClick: guard, onAuxClick: guard }
  return <a {...way} {...props} />
}

export function useRenderLink(renderLink?: RenderLink): RenderLink {
  const provided = useContext(LinkContext)
  return renderLink ?? provided
}

/** A link drawn by the application's renderer; without an address, an anchor that the keyboard can press. */
export function UiLink({ href, renderLink, onKeyDown, ...rest }: LinkProps & { renderLink?: RenderLink }) {
  const render = useRenderLink(renderLink)
  if (href !== undefined) return render({ href, onKeyDown, ...rest })

  function pressOnEnter(event: KeyboardEvent<HTMLAnchorElement>) {
    onKeyDown?.(event)
    if (event.defaultPrevented || event.key !== 'Enter' || event.target !== event.currentTarget) return
    event.preventDefault()
    event.currentTarget.click()
  }
  return <a role="link" tabIndex={0} onKeyDown={pressOnEnter} {...rest} />
}
