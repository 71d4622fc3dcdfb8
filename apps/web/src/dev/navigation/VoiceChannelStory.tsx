import { VoiceChannel, type VoiceParticipantEntry } from '@kelva/ui'
import { doNothing } from '../sample/doNothing'
import { PERSON, samplePerson } from '../sample/people'

type Marks = Partial<Omit<VoiceParticipantEntry, 'person'>>

const participant = (id: string, marks: Marks): VoiceParticipantEntry => ({
  person: samplePerson(id),
  speaking: false,
  muted: false,
  deafened: false,
  live: false,
  me: false,
  ...marks,
})

const GAME_ROOM = [
  participant(PERSON.pirel, { live: true }),
  participant(PERSON.nuve, { speaking: true }),
  participant(PERSON.tiko, { muted: true }),
  participant(PERSON.obel, { deafened: true }),
]
const FILM_NIGHT = [participant(PERSON.lirya, { speaking: true }), participant(PERSON.suvo, { muted: true })]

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
