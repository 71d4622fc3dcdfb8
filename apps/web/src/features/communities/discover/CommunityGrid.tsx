import type { ListedCommunity } from '@kelva/contract/discovery'
import { CommunityCard, Skeleton } from '@kelva/ui'
import { type NavigateFunction, useNavigate } from 'react-router'
import { discoveryCardProps, joinDiscoveredCommunity } from '../../../core/communities/discovery'
import { useGatewayStore } from '../../../core/realtime/store'
import { recordRow } from '../../../shell/parts/recordRow'
import { useAction } from '../../../shell/parts/useAction'
import './communityGrid.css'

/** Cards of public communities; a click opens the preview or joins. */
export function CommunityGrid({ list, label }: { list: readonly ListedCommunity[]; label: string }) {
  const navigate = useNavigate()
  const joined = useGatewayStore((state) => state.communities)
  return (
    <ul className="qv-grid-3 discover-grid" aria-label={label}>
      {list.map((community) => (
        <CommunityCell key={community.id} community={community} isJoined={community.id in joined} navigate={navigate} />
      ))}
    </ul>
  )
}

interface CommunityCellProps {
  community: ListedCommunity
  isJoined: boolean
  navigate: NavigateFunction
}

const CommunityCell = recordRow(({ community, isJoined, navigate }: CommunityCellProps) => {
  const { isBusy, run } = useAction()
  const { id, slug } = community
  return (
    <li className="discover-cell">
      <CommunityCard
        {...discoveryCardProps(community)}
        joined={isJoined}
        joining={isBusy}
        onOpen={() => navigate(`/discover/c/${encodeURIComponent(slug)}`)}
        onJoin={() => (isJoined ? navigate(`/c/${id}`) : void run(() => joinDiscoveredCommunity(slug, navigate)))}
      />
    </li>
  )
}, 'li')

export function CommunityGridSkeleton({ count = 6 }: { count?: number }) {
  return (
    <div className="qv-grid-3 discover-grid" aria-hidden="true">
      {Array.from({ length: count }, (_, index) => (
        <div key={index} className="discover-skel">
          <Skeleton h={112} r={0} />
          <div className="discover-skel-body">
            <Skeleton w={52} h={52} r={15} style={{ marginTop: -26 }} />
            <Skeleton w="55%" h={14} />
            <Skeleton w="90%" h={10} />
            <Skeleton w="70%" h={10} />
          </div>
        </div>
      ))}
    </div>
  )
}
