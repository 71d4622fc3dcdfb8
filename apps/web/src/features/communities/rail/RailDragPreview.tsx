/*
 * Draws the copy of the dragged entry, found among the rail's rows by its key. A folder is drawn
 * as a tinted tile with its first icons, a community as a plain rail item. Both are hidden from
 * screen readers and left out of the tab order, as they merely repeat an entry.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import { CommunityIcon, RailItem } from '@kelva/ui'
import type { CSSProperties } from 'react'
import type { RailListProps } from '../../../shell/RailEntryList'

const SHOWN_IN_FOLDER = 4

/** The copy of a rail entry that follows the pointer. */
export function RailDragPreview({ entries, dragKey }: { entries: RailListProps['entries']; dragKey: string }) {
  for (const row of entries) {
    if (row.kind === 'folder' && row.key === dragKey) {
      const { folder, name, items } = row.view
      const tint = roleColorVar(folder.color)
      return (
        <div
          className="qv-rfolder qv-rail-overlay"
          style={tint ? ({ '--folder-color': tint } as CSSProperties) : undefined}
          aria-hidden="true"
        >
          <RailItem label={name} className="qv-rfolder-btn" tabIndex={-1}>
            <span className="qv-rfolder-grid">
              {items.slice(0, SHOWN_IN_FOLDER).map(({ community }) => (
                <CommunityIcon key={community.id} community={community} size={18} radius={6} />
              ))}
            </span>
          </RailItem>
        </div>
      )
    }
    // A community may be dragged out of a folder, so the folder's items are searched too.
    const views = row.kind === 'folder' ? row.view.items : [row.view]
    const view = views.find(({ community }) => `c:${community.id}` === dragKey)
    if (view) {
      return (
        <div className="qv-rail-overlay" aria-hidden="true">
          <RailItem community={view.community} showPreview={false} tabIndex={-1} />
        </div>
      )
    }
  }
  // The key may match no row, and then there is no preview.
  return null
}
