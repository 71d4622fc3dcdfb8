/*
 * Lays out one VoiceTile for each entry of a fixed table. A tile that reports focus puts its
 * person into state, and the line below then names them; until then it shows a hint.
 */
import { VoiceTile, type VoiceTileProps } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useState } from 'react'
import { Columns } from '../Columns'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'
import { STREAM_TILE } from '../sample/stream'

/**
 * The person's id is the key in the list below, so nobody may appear here twice, the person of
 * STREAM_TILE included.
 */
const TILES: VoiceTileProps[] = [
  { person: people.nuve, speaking: true },
  { person: people.tiko, muted: true, hover: true },
  { person: people.ferin, camera: true },
  STREAM_TILE,
  { person: people.obel, muted: true, deafened: true },
  { person: people.lavo, label: `${people.lavo.name} (sen)` },
]

export function VoiceTileStory() {
  const [focused, setFocused] = useState<PersonView | null>(null)
  return (
    <>
      <Columns count={3}>
        {TILES.map((tile) => (
          <VoiceTile key={tile.person.id} {...tile} onFocus={() => setFocused(tile.person)} onMore={doNothing} />
        ))}
      </Columns>
      <div className="qv-stage qv-t-caption qv-c-3" style={{ paddingTop: 0 }}>
        {focused ? `Odaklanan: ${focused.name}` : 'Bir kutuya çift tıkla veya Odakla düğmesine bas.'}
      </div>
    </>
  )
}
