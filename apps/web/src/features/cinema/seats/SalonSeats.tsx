/*
 * Lays out the people of a salon beside the reaction and voice buttons. The salon's type picks the
 * layout: a duo gets large avatars with names, other types get a row of small seats. Both layouts
 * read members from the salon store and pass on whether the user is in the voice room.
 */
import { useBreakpoint } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { MemberAvatar } from '../MemberAvatar'
import { useSalonStore } from '../salonStore'
import { useSalonVoice } from '../useSalonVoice'
import { QuickReactions } from './QuickReactions'
import { Seat } from './Seat'
import { VoiceButtons } from './VoiceButtons'
import '../panels.css'
import './seats.css'

/** The people who watch together: a love seat for two, else one row. */
export function SalonSeats() {
  const { t } = useI18nNamespace('cinema')
  const type = useSalonStore((state) => state.salon?.type)
  if (!type) return null
  const label = t(type === 'duo' ? 'seats.pair' : 'seats.people')
  return (
    <div className="cin-seats">
      <div role="group" aria-label={label} className="cin-seats-people">
        <p className="cin-eyebrow">{label}</p>
        {type === 'duo' ? <LoveSeat /> : <SeatRow />}
      </div>
      <div className="cin-seats-acts">
        <QuickReactions />
        <VoiceButtons />
      </div>
    </div>
  )
}

/**
 * Shows at most the first two members in the store's order, and one seat while the partner is
 * away.
 */
function LoveSeat() {
  const { t } = useI18nNamespace('cinema')
  const members = useSalonStore((state) => state.members)
  const meId = useSalonStore((state) => state.me.id)
  const { isIn } = useSalonVoice()
  return (
    <ul className="cin-pair">
      {members.slice(0, 2).map(({ user }) => (
        <li key={user.id}>
          <MemberAvatar user={user} size={56} isHeard={isIn} decorative />
          <span className="qv-t-label qv-truncate">
            {user.id === meId ? t('seats.you', { name: user.displayName }) : user.displayName}
          </span>
        </li>
      ))}
    </ul>
  )
}

function SeatRow() {
  // `Seat` puts the name beside the avatar when this is true and into a tooltip otherwise.
  const isNamed = useBreakpoint() === 'mobile'
  // The store keeps the objects of unchanged members, so their memoised seats need not render
  // again.
  const members = useSalonStore((state) => state.members)
  const { isIn } = useSalonVoice()
  return (
    <ul className="cin-row">
      {members.map(({ user }) => (
        <Seat key={user.id} user={user} isHeard={isIn} isNamed={isNamed} />
      ))}
    </ul>
  )
}
