/*
 * Renders a group heading as a button that asks for the group to be folded or unfolded, with an
 * optional second button for adding to it. The folded state belongs to the caller: a press passes
 * the opposite of `collapsed` to `onToggle`, and nothing changes until the prop does. The two
 * buttons are siblings, because buttons must not be nested, and so adding does not toggle the
 * group.
 */
import type { CSSProperties, Ref } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import './CategoryHeader.css'

export interface CategoryHeaderProps {
  label: string
  /**
   * Also drives `aria-expanded`, which is its inverse.
   */
  collapsed: boolean
  /** Shows the hovered state. */
  hover?: boolean
  /** Called with the new state. */
  onToggle?: (collapsed: boolean) => void
  /**
   * The add button exists only when this is given.
   */
  onAdd?: () => void
  /**
   * Names the icon-only add button; a translated text stands in when it is absent.
   */
  addLabel?: string
  /** Element id of the group that the header expands. */
  controls?: string
  toggleRef?: Ref<HTMLButtonElement>
  className?: string
  style?: CSSProperties
}

/** The heading of a group of channels, which folds and unfolds it. */
export function CategoryHeader({
  label,
  collapsed,
  hover = false,
  onToggle,
  onAdd,
  addLabel,
  controls,
  toggleRef,
  className,
  style,
}: CategoryHeaderProps) {
  const text = useUiText()
  return (
    <div
      className={joinClassNames('qv-cat', collapsed && 'is-collapsed', hover && 'is-hover', className)}
      style={style}
    >
      <button
        ref={toggleRef}
        type="button"
        className="qv-cat-toggle"
        aria-expanded={!collapsed}
        aria-controls={controls}
        onClick={() => onToggle?.(!collapsed)}
      >
        <Icon name="chevron-down" size={12} stroke={2.4} />
        <span className="qv-truncate">{label}</span>
      </button>
      {onAdd && (
        <IconButton
          icon="plus"
          label={addLabel ?? text('nav.category.add')}
          size="sm"
          iconSize={15}
          className="qv-cat-add"
          onClick={onAdd}
        />
      )}
    </div>
  )
}
