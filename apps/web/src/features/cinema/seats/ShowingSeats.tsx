/*
 * Draws the seats of a showing and the controls for its voice stage. Members and their total come
 * from the salon store, while the gateway store tells who is on stage in the salon's channel.
 * `seatRows` combines both into a limited number of rows, and the rest of the audience appears as
 * a number. `StageVoice` leads the user from listening to speaking, one control at a time.
 */
import type { Salon } from '@kelva/contract/cinema'
import { Badge, Button } from '@kelva/ui'
import { useId, useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { stageAction } from '../../voice'
import { useSalonStore } from '../salonStore'
import { useSalonVoice } from '../useSalonVoice'
import { QuickReactions } from './QuickReactions'
import { Seat } from './Seat'
import { isOnStage, seatRows } from './showingOrder'
import { MicrophoneButton } from './VoiceButtons'
import '../panels.css'
import './seats.css'

/** The hall of a community's showing: its host, the stage and the first of the audience. */
export function ShowingSeats() {
  const { t } = useI18nNamespace('cinema')
  const titleId = useId()
  const salon = useSalonStore((state) => state.salon)
  if (!salon) return null
  return (
    <section aria-labelledby={titleId} className="cin-seats">
      <div className="cin-seats-people">
        <header className="cin-seats-head">
          <h2 id={titleId} className="cin-eyebrow">
            {t('seats.people')}
          </h2>
          <Badge tone="accent" icon="stage">
            {t('showing.host', { name: salon.owner.displayName })}
          </Badge>
        </header>
        <SeatRows salon={salon} />
      </div>
      <div className="cin-seats-acts">
        <QuickReactions />
        <StageVoice salon={salon} />
      </div>
    </section>
  )
}

function SeatRows({ salon: { owner, channelId } }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  const members = useSalonStore((state) => state.members)
  const memberCount = useSalonStore((state) => state.memberCount)
  // Selects the voice states of this channel, so changes in other channels don't render the seats
  // again.
  const voice = useGatewayStore((state) => state.voice[channelId])
  const { isIn } = useSalonVoice()
  // Ordering runs again when the members, the host or this channel's voice states change, not when
  // just the total does.
  const rows = useMemo(() => seatRows(members, owner.id, voice), [members, owner.id, voice])
  // Uses the server's total, not the length of the member list. With a total of 40 and two people
  // seated, the last row ends with 38 more.
  const unseated = memberCount - rows.flat().length
  return rows.map((row, index) => (
    <ul key={index} className="cin-row">
      {row.map(({ user }) => (
        <Seat key={user.id} user={user} isHeard={isIn} />
      ))}
      {index === rows.length - 1 && unseated > 0 && (
        <li className="cin-row-more">{t('showing.more', { count: unseated })}</li>
      )}
    </ul>
  ))
}

/** The audience listens, and can speak while the host has opened the microphones. */
function StageVoice({ salon: { channelId, openMics } }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  const voice = useSalonVoice()
  const meId = useSalonStore((state) => state.me.id)
  // The selector yields a boolean, so other people's voice changes cause no render unless the
  // user's own place changes.
  const isSpeaker = useGatewayStore((state) => isOnStage(state.voice[channelId], meId))
  const { isBusy, run } = useAction(t('showing.stepUpFailed'))
  // Comes before the test for a speaker: after a lost connection the gateway may still list the
  // user on stage, and a microphone button would then be of no use.
  if (!voice.isIn) {
    return (
      <Button size="sm" variant="secondary" icon="headphones" onClick={voice.join}>
        {t('showing.listen')}
      </Button>
    )
  }
  // Comes before `openMics`, so someone already on stage keeps the button when the host closes the
  // microphones.
  if (isSpeaker) return <MicrophoneButton />
  if (!openMics) return <p className="cin-note">{t('showing.listening')}</p>
  return (
    <Button
      size="sm"
      icon="mic"
      loading={isBusy}
      onClick={() => void run(() => stageAction('becomeSpeaker', channelId))}
    >
      {t('showing.speak')}
    </Button>
  )
}
