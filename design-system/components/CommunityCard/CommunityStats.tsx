import { useFormatCount } from '../../counts'
import { useUiText } from '../../locale'
import type { CommunityView } from '../../views'
import './CommunityCard.css'

interface CommunityStatsProps {
  community: Pick<CommunityView, 'onlineCount' | 'memberCount'>
  /** The texts' family: `<family>.online` and `<family>.members`. */
  texts: 'cards.community' | 'nav.count'
}

/** How many are online and how many belong; a number that is not known is left out. */
export function CommunityStats({ community: { onlineCount, memberCount }, texts }: CommunityStatsProps) {
  const text = useUiText()
  const formatCount = useFormatCount()
  if (onlineCount == null && memberCount == null) return null
  return (
    <div className="qv-stats">
      {onlineCount != null && (
        <span className="qv-stat qv-stat--online">{text(`${texts}.online`, { count: formatCount(onlineCount) })}</span>
      )}
      {memberCount != null && (
        <span className="qv-stat">{text(`${texts}.members`, { count: formatCount(memberCount) })}</span>
      )}
    </div>
  )
}
