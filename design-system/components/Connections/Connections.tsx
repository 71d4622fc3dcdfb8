/*
 * Shows linked accounts as a row of icons with tooltips, and names their services. Both the icon
 * and the name are looked up in one map, with a fallback for services that it lacks. An item
 * becomes a link only if webLink returns an address for it; otherwise it is an image that can
 * still take the focus.
 */
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { webLink } from '../../webLink'
import { Icon } from '../Icon/Icon'
import { ForeignLink } from '../Link/Link'
import { Tooltip } from '../Tooltip/Tooltip'
import './Connections.css'

/**
 * A map, so that a service called "constructor" finds nothing inherited. The website has no name
 * here because its name is translated.
 */
const SERVICES: ReadonlyMap<string, { icon: IconName; name?: string }> = new Map([
  ['github', { icon: 'code', name: 'GitHub' }],
  ['youtube', { icon: 'video', name: 'YouTube' }],
  ['spotify', { icon: 'music', name: 'Spotify' }],
  ['steam', { icon: 'gamepad', name: 'Steam' }],
  ['website', { icon: 'globe' }],
])

export const connectionIcon = (service: string): IconName => SERVICES.get(service)?.icon ?? 'link'

/** Names services of linked accounts; one that the kit doesn't know keeps its raw name. */
export function useConnectionLabel(): (service: string) => string {
  // The hook reads the texts once and returns a plain function, which can then be called inside a
  // loop.
  const text = useUiText()
  return (service) => (service === 'website' ? text('identity.conn.website') : (SERVICES.get(service)?.name ?? service))
}

export interface ConnectionItem {
  /**
   * Also the list key, so each service may appear only once in a row.
   */
  service: string
  handle?: string | null
  href?: string | null
}

export interface ConnectionsProps {
  items: readonly ConnectionItem[]
  className?: string
}

/** The accounts that a person has elsewhere, as a row of icons. */
export function Connections({ items, className }: ConnectionsProps) {
  const text = useUiText()
  const serviceName = useConnectionLabel()
  return (
    <ul className={joinClassNames('qv-conns', className)} aria-label={text('identity.conn.label')}>
      {items.map(({ service, handle, href }) => {
        // An empty handle counts as none. "github" with the handle "octo" puts "GitHub" and "octo"
        // into the translated text; without a handle the label is just "GitHub".
        const label = handle
          ? text('identity.conn.item', { service: serviceName(service), handle })
          : serviceName(service)
        const icon = <Icon name={connectionIcon(service)} size={16} />
        const link = webLink(href)
        return (
          <li key={service}>
            <Tooltip content={label}>
              {link ? (
                <ForeignLink className="qv-conn" href={link} aria-label={label}>
                  {icon}
                </ForeignLink>
              ) : (
                // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip opens with the focus
                <span className="qv-conn" role="img" tabIndex={0} aria-label={label}>
                  {icon}
                </span>
              )}
            </Tooltip>
          </li>
        )
      })}
    </ul>
  )
}
