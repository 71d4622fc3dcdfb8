/*
 * Draws a cell for each name in `ICON_NAMES`, so a new icon appears without a change here. The
 * `title` gives the full name where the label is cut off.
 */
import { ICON_NAMES, Icon } from '@kelva/ui'
import { Columns } from '../Columns'
import './icons.css'

export function IconStory() {
  return (
    <Columns count={12} least={72} gap={6}>
      {ICON_NAMES.map((name) => (
        <div key={name} className="icon-cell" title={name}>
          <Icon name={name} size={22} />
          <span className="qv-truncate">{name}</span>
        </div>
      ))}
    </Columns>
  )
}
