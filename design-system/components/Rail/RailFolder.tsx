/*
 * Renders a folder as a `RailItem` button that expands to a group holding the caller's entries.
 * The caller owns the open state: a click only calls `onToggle`, and `open` then decides the
 * button's face, its marks and whether the group exists. The hover card is built from
 * `communities`, whether the folder is open or closed, and either floats through `RailTip` or, for
 * a preview, stands beside the button.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import { type ComponentPropsWithRef, type CSSProperties, type ReactNode, type Ref, useId } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { CommunityView } from '../../views'
import { CommunityIcon } from '../CommunityIcon/CommunityIcon'
import { Icon } from '../Icon/Icon'
import { RailTip, RailTipTiming } from './context'
import { RailItem } from './RailItem'
import './Rail.css'

const SHOWN_IN_GRID = 4
const SHOWN_IN_TIP = 5

/**
 * Without a colour no custom property is set, which leaves the stylesheet to decide. The cast is
 * needed because `CSSProperties` doesn't know custom properties.
 */
const tintStyle = (color: string | undefined) => (color ? ({ '--folder-color': color } as CSSProperties) : undefined)

interface RailFolderTipProps {
  name: string
  communities: readonly CommunityView[]
  /** The folder's colour as CSS takes it. */
  tint?: string
}

/** What the hover card of a folder shows. */
export function RailFolderTip({ name, communities, tint }: RailFolderTipProps) {
  const text = useUiText()
  // With 7 communities the card lists 5 and reports 2 more; with 5 or fewer this is zero or
  // negative and the line is left out.
  const more = communities.length - SHOWN_IN_TIP
  return (
    <>
      <span className="qv-railtip-head" style={tintStyle(tint)}>
        <Icon name="category" size={20} />
        <span className="qv-t-h3 qv-truncate">{name}</span>
      </span>
      <span className="qv-railtip-line">{text('nav.rail.folderCount', { count: communities.length })}</span>
      <ul className="qv-railtip-list">
        {communities.slice(0, SHOWN_IN_TIP).map((community) => (
          <li key={community.id}>
            <CommunityIcon community={community} size={20} radius={6} />
            <span className="qv-truncate">{community.name}</span>
          </li>
        ))}
        {more > 0 && <li className="qv-c-3">{text('nav.rail.folderMore', { count: more })}</li>}
      </ul>
    </>
  )
}

export interface RailFolderProps {
  name: string
  /** A role colour. */
  color?: string | null
  open?: boolean
  /**
   * Feeds the closed folder's grid and the hover card. The entries of an open folder come from
   * `children` instead, so the caller has to keep the two in step.
   */
  communities: readonly CommunityView[]
  unread?: boolean
  mentions?: number
  voice?: boolean
  active?: boolean
  onToggle?: () => void
  /** The entries, shown while the folder is open. */
  children?: ReactNode
  /** What a drag layer adds to the folder's button. */
  buttonProps?: ComponentPropsWithRef<'button'> & { [data: `data-${string}`]: string | undefined }
  buttonRef?: Ref<HTMLButtonElement>
  /**
   * Only adds a class to the button; detecting the drop is up to the caller.
   */
  dropTarget?: boolean
  /** Shows the hover card open and in its place. */
  preview?: boolean
  className?: string
  style?: CSSProperties
}

/** A folder of communities in the rail. */
export function RailFolder({
  name,
  color,
  open = false,
  communities,
  unread = false,
  mentions = 0,
  voice = false,
  active = false,
  onToggle,
  children,
  buttonProps,
  buttonRef,
  dropTarget = false,
  preview = false,
  className,
  style,
}: RailFolderProps) {
  const text = useUiText()
  // Ties the button's `aria-controls` to the group. The group exists only while the folder is
  // open, so the attribute is set only then.
  const groupId = useId()
  const label = text('nav.rail.folder', { name })
  const tint = roleColorVar(color)
  // The entries carry the marks themselves while they can be seen.
  const marks = open ? {} : { active, unread, mentions, voice }

  // `buttonProps` is spread first, so the folder's own label and ARIA state win over it. Its
  // `className` and `onClick` would be lost that way and are therefore merged by hand.
  const button = (
    <RailItem
      {...buttonProps}
      {...marks}
      ref={buttonRef}
      label={label}
      showPreview={false}
      className={joinClassNames('qv-rfolder-btn', dropTarget && 'is-drop-target', buttonProps?.className)}
      aria-expanded={open}
      aria-controls={open ? groupId : undefined}
      onClick={(event) => {
        // The drag layer's handler runs first and can call `preventDefault` to keep the folder
        // from toggling.
        buttonProps?.onClick?.(event)
        if (!event.defaultPrevented) onToggle?.()
      }}
    >
      {open ? (
        <Icon name="category" size={22} />
      ) : (
        <span className="qv-rfolder-grid">
          {communities.slice(0, SHOWN_IN_GRID).map((community) => (
            <CommunityIcon key={community.id} community={community} size={18} radius={6} />
          ))}
        </span>
      )}
    </RailItem>
  )
  const tip = <RailFolderTip name={name} communities={communities} tint={tint} />

  // The caller's `style` is spread after the tint and can override it. The floating card's label
  // names every community, although the card itself lists at most five.
  return (
    <div
      className={joinClassNames('qv-rfolder', open && 'is-open', className)}
      style={{ ...tintStyle(tint), ...style }}
    >
      {preview ? (
        <div className="qv-rfolder-anchor">
          {button}
          <div className="qv-railtip" role="tooltip">
            {tip}
          </div>
        </div>
      ) : (
        <RailTipTiming>
          <RailTip label={communities.map((community) => community.name).join(', ')} content={tip}>
            {button}
          </RailTip>
        </RailTipTiming>
      )}
      {open && (
        <div id={groupId} role="group" aria-label={name} className="qv-rfolder-items">
          {children}
        </div>
      )}
    </div>
  )
}
