/*
 * Draws the list of people in the lobby from the salon store, with a line of text and a badge for
 * each row. The list works out what a row needs to know besides the member's record, and the row
 * passes that on to the functions in readiness, which choose the words. Changes to the members or
 * to the no-copy list in the store draw the list again.
 */
import { CINEMA_LIMITS, type Salon, type SalonMember } from '@kelva/contract/cinema'
import { Badge } from '@kelva/ui'
import { memo } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { MemberAvatar } from '../MemberAvatar'
import { useSalonStore } from '../salonStore'
import { lobbyMemberLine, type MemberPlace, readyBadge } from './readiness'
import '../panels.css'
import './lobby.css'

/** The people in the lobby and how ready they are. Of a showing's audience only the first are listed. */
export function LobbyMembers({ salon }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  const members = useSalonStore((state) => state.members)
  const meId = useSalonStore((state) => state.me.id)
  // Ids of those who said they have no copy. Rows receive a boolean instead of this list, because
  // a new array would defeat the memo for all of them.
  const noCopy = useSalonStore((state) => state.noCopy)
  const shown = salon.type === 'community' ? members.slice(0, CINEMA_LIMITS.seatsShown) : members
  // Counts the loaded members that were cut off: 30 members with 24 seats shown leave 6. Outside
  // community salons it is 0 and the note is absent.
  const hiddenCount = members.length - shown.length
  return (
    <div className="cin-lobby-people">
      <ul aria-label={t('lobby.members')} className="cin-lobby-members">
        {shown.map((member) => (
          <MemberRow
            key={member.user.id}
            member={member}
            source={salon.sourceType}
            ownerId={salon.owner.id}
            meId={meId}
            lacksFile={noCopy.includes(member.user.id)}
          />
        ))}
      </ul>
      {hiddenCount > 0 && <p className="cin-note">{t('showing.more', { count: hiddenCount })}</p>}
    </div>
  )
}

/** Memoised: there are many rows, and each person gets ready at another moment. */
const MemberRow = memo(function MemberRow({ member, ...place }: MemberPlace & { member: SalonMember }) {
  const { t } = useI18nNamespace('cinema')
  const { user } = member
  // The rest object `place` is new at each drawing, which is harmless here: memo compares the
  // separate props before this runs.
  const badge = readyBadge(t, member, place)
  return (
    <li className="cin-lobby-member">
      <MemberAvatar user={user} size={40} decorative />
      <div className="cin-lobby-who">
        <span className="qv-t-label qv-truncate">
          {user.id === place.meId ? t('lobby.you', { name: user.displayName }) : user.displayName}
        </span>
        <span className="cin-note">{lobbyMemberLine(t, member, place)}</span>
      </div>
      <Badge tone={badge.tone} icon={badge.icon}>
        {badge.text}
      </Badge>
    </li>
  )
})
