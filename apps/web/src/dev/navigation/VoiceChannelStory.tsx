/*
 * Shows three voice channels: a busy room, an empty one and a live stage. The participants are
 * built once from sample people and never change.
 */
import { VoiceChannel, type VoiceParticipantEntry } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'

type Marks = Partial<Omit<VoiceParticipantEntry, 'person'>>

/**
 * The marks are spread last and override the defaults: { live: true } for pirel leaves the other
 * four flags false. Marks leaves out person, so the types keep a mark from replacing it.
 */
const participant = (person: PersonView, marks: Marks): VoiceParticipantEntry => ({
  person,
  speaking: false,
  muted: false,
  deafened: false,
  live: false,
  me: false,
  ...marks,
})

const GAME_ROOM = [
  participant(people.pirel, { live: true }),
  participant(people.nuve, { speaking: true }),
  participant(people.tiko, { muted: true }),
  participant(people.obel, { deafened: true }),
]
const FILM_NIGHT = [participant(people.lirya, { speaking: true }), participant(people.suvo, { muted: true })]

/**
 * The lobby gets no participants at all, which covers the empty case. The stage gets no invite or
 * settings handlers.
 */
export function VoiceChannelStory() {
  return (
    <div className="qv-stage on-panel" style={{ display: 'block', width: 264 }}>
      <VoiceChannel
        type="voice"
        name="Oyun Odası"
        participants={GAME_ROOM}
        onInvite={doNothing}
        onSettings={doNothing}
      />
      <VoiceChannel type="voice" name="Lobi" onInvite={doNothing} onSettings={doNothing} />
      <VoiceChannel type="stage" name="Film Gecesi" live participants={FILM_NIGHT} />
    </div>
  )
}
