/*
 * Draws a community's banner, icon, name and counts, with an optional button at the end of the
 * row. The button opens a menu if entries are given, otherwise it calls the caller's handler, and
 * with neither it is not drawn. Everything shown comes from the props, and the texts and number
 * format follow the current locale.
 */
import { formatCount } from '../../counts'
import { useUiLocale, useUiText } from '../../locale'
import type { CommunityView } from '../../views'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Cover } from '../Cover/Cover'
import { IconButton } from '../IconButton/IconButton'
import type { MenuItems } from '../Menu/entries'
import { Menu } from '../Menu/Menu'
import { Verified } from '../Verified/Verified'
import './CommunityHeader.css'

export interface CommunityHeaderProps {
  community: CommunityView
  /** Opened by the button at the end. */
  menuItems?: MenuItems
  /** What the button does without a menu. */
  onMenu?: () => void
  /** Varies a generated banner. */
  bannerSeed?: number
}

/** The community at the top of its sidebar. */
export function CommunityHeader({ community, menuItems, onMenu, bannerSeed = 5 }: CommunityHeaderProps) {
  const text = useUiText()
  // The formatter used here is a plain function and not a hook, so it has to be handed the locale.
  const locale = useUiLocale()
  // Null marks a count as unknown. The comparison is with null and not by truthiness, so a count
  // of 0 is still shown. When both are null the whole line is left out, and the dot comes only
  // with the online count.
  const { name, banner, verified, memberCount, onlineCount } = community
  // Names the menu as well as the button, which has just an icon and needs a text for screen
  // readers.
  const menuLabel = text('nav.community.menu')
  return (
    <header className="qv-chead">
      <div className="qv-chead-banner">
        <Cover image={banner} seed={bannerSeed} />
      </div>
      <div className="qv-chead-row">
        <CommunityIcon community={community} size={44} radius={14} />
        <div className="qv-chead-text">
          <div className="qv-chead-name">
            <span className="qv-truncate" title={name}>
              {name}
            </span>
            {verified && <Verified size={15} />}
          </div>
          {(memberCount !== null || onlineCount !== null) && (
            <div className="qv-chead-meta qv-truncate">
              {memberCount !== null && (
                <span>{text('nav.count.members', { count: formatCount(locale, memberCount) })}</span>
              )}
              {onlineCount !== null && (
                <>
                  <i className="qv-chead-dot" aria-hidden="true" />
                  <span>{text('nav.count.online', { count: formatCount(locale, onlineCount) })}</span>
                </>
              )}
            </div>
          )}
        </div>
        {menuItems ? (
          <Menu items={menuItems} align="end" label={menuLabel}>
            <IconButton icon="chevron-down" label={menuLabel} size="sm" />
          </Menu>
        ) : (
          onMenu && <IconButton icon="chevron-down" label={menuLabel} size="sm" onClick={onMenu} />
        )}
      </div>
    </header>
  )
}
