/*
 * Shows the states of a rail item next to each other, one per captioned cell. The states are set
 * through props, so nothing has to be hovered or clicked to see them.
 */
import { RailItem } from '@kelva/ui'
import { sampleCommunity } from '../sample/communities'
import { RailCell } from './RailCell'

export function RailItemStory() {
  // The same community fills the first six cells, so what differs between them comes from the
  // props alone. The last cell is the action variant, which takes an icon and a label in place of
  // a community.
  const community = sampleCommunity('film-kulubu')
  return (
    <div className="qv-stage on-base">
      <RailCell caption="Varsayılan">
        <RailItem community={community} lastActivity={community.last} />
      </RailCell>
      <RailCell caption="Hover">
        <RailItem community={community} hover showPreview={false} />
      </RailCell>
      <RailCell caption="Aktif">
        <RailItem community={community} active />
      </RailCell>
      <RailCell caption="Okunmamış">
        <RailItem community={community} unread />
      </RailCell>
      <RailCell caption="Bahsedilme">
        <RailItem community={community} mentions={4} />
      </RailCell>
      <RailCell caption="Seste">
        <RailItem community={community} voice />
      </RailCell>
      <RailCell caption="Eylem">
        <RailItem variant="action" icon="plus" label="Ekle" />
      </RailCell>
    </div>
  )
}
