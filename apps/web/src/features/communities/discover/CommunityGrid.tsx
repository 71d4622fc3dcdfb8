import type { ListedCommunity } from '@kelva/contract/discovery'
import { CommunityCard, Skeleton } from '@kelva/ui'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { discoveryCardProps, joinDiscoveredCommunity } from '../../../core/communities/discovery'
import { useGatewayStore } from '../../../core/realtime/store'
import { useAction } from '../../../shell/parts/useAction'
import './communityGrid.css'

/** Cards of public communities, which open their preview or join in one press. */
export function CommunityGrid({ list, label }: { list: readonly ListedCommunity[]; label: string }) {
  const navigate = useNavigate()
  const { isBusy, run } = useAction()
  const joined = useGatewayStore((state) => state.communities)
  const [joiningSlug, setJoiningSlug] = useState<string | null>(null)

  const join = ({ slug }: ListedCommunity) =>
    run(() => {
      setJoiningSlug(slug)
      return joinDiscoveredCommunity(slug, navigate)
    })

  return (
    <ul className="qv-grid-3 discover-grid" aria-label={label}>
      {list.map((community) => {
        const isJoined = community.id in joined
        return (
          <li key={community.id} className="discover-cell">
            <CommunityCard
              {...discoveryCardProps(community)}
              joined={isJoined}
              joining={isBusy && community.slug === joiningSlug}
              onOpen={() => navigate(`/discover/c/${encodeURIComponent(community.slug)}`)}
              onJoin={() => (isJoined ? navigate(`/c/${community.id}`) : void join(community))}
            />
          </li>
        )
      })}
    </ul>
  )
}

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
