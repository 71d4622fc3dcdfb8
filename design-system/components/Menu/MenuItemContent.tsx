/*
 * Draws the inside of one menu row: an optional icon, the label and at most one element at the
 * end. The element around it, with its role and state classes, is left to the caller, as in
 * `MenuList`.
 */
import type { ReactNode } from 'react'
import { Icon } from '../Icon/Icon'
import { Keycap } from '../Keycap/Keycap'
import type { MenuItem } from './entries'
import './Menu.css'

type Shown = Pick<MenuItem, 'icon' | 'label' | 'keys' | 'sub' | 'hint' | 'checked' | 'meta'>

/** What a menu row shows: icon, label, and one thing at the end. */
export function MenuItemContent({ it, hasSub = false }: { it: Shown; hasSub?: boolean }) {
  return (
    <>
      {it.icon && <Icon name={it.icon} size={18} />}
      <span className="qv-truncate">{it.label}</span>
      {trailing(it, hasSub)}
    </>
  )
}

/**
 * The order of the tests is the priority: an item with both `keys` and `checked` shows its key
 * caps and no check mark.
 */
function trailing(it: Shown, hasSub: boolean): ReactNode {
  const meta = (content: ReactNode, more = '') => <span className={`qv-menu-meta${more}`}>{content}</span>
  if (it.keys?.length) return meta(<Keycap keys={it.keys} />)
  if (hasSub || it.sub) return meta(<Icon name="chevron-right" size={16} />)
  if (it.hint) return meta(it.hint, ' qv-menu-hint')
  if (it.checked) return meta(<Icon name="check" size={16} />)
  if (typeof it.meta === 'string') return meta(it.meta, ' qv-menu-note')
  // Compares with null and false instead of testing truthiness, so a `meta` of 0 is still drawn.
  return it.meta != null && it.meta !== false && meta(it.meta)
}
