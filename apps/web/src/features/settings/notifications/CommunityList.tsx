/*
 * Shows the communities in the order of the gateway store, each with the notification level in
 * force, a badge if it is muted, and a button that opens its own settings. The list passes on only
 * ids; each row selects its community, its setting and the inherited level from the store.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Badge, Button, CommunityIcon } from '@kelva/ui'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { openNotificationSettings } from '../../../core/frame/shellStores'
import { inheritedLevel } from '../../../core/notifications/levels'
import { muteUntilLabel } from '../../../core/notifications/mutes'
import { useGatewayStore } from '../../../core/realtime/store'
import { toCommunityView } from '../../../core/realtime/views'

/** Every community with its level, and a link to its own settings. */
export function CommunityList() {
  const { t } = useTranslation('notifications')
  const order = useGatewayStore((state) => state.communityOrder)
  if (order.length === 0) return <p className="qv-t-sm qv-c-3 nset-note">{t('settings.noCommunities')}</p>
  return (
    <ul className="nset-list">
      {order.map((id) => (
        <CommunityRow key={id} id={id} />
      ))}
    </ul>
  )
}

function CommunityRow({ id }: { id: Snowflake }) {
  const { t } = useTranslation('notifications')
  const community = useGatewayStore((state) => state.communities[id])
  const setting = useGatewayStore((state) => state.notificationSettings[id])
  const inherited = useGatewayStore((state) => inheritedLevel(state, { kind: 'community', communityId: id }))
  // Stands before the early return, because hooks must run in the same order on each render.
  const view = useMemo(() => community && toCommunityView(community), [community])
  // An id without a community in the store gives no row.
  if (!community || !view) return null
  // A missing setting and INHERIT both leave this null, and the inherited level is shown. With ALL
  // inherited, a setting of MENTIONS shows MENTIONS, INHERIT shows ALL with the note about the
  // default, and no setting shows ALL alone.
  const own = setting && setting.level !== 'INHERIT' ? setting.level : null
  const level = t(`level.${own ?? inherited}`)
  const mute = muteUntilLabel(setting)
  return (
    <li>
      <CommunityIcon community={view} size={32} radius={10} />
      <span className="nset-names">
        <span className="qv-t-label qv-truncate">{community.name}</span>
        <span className="qv-t-caption qv-c-3">
          {setting && !own ? `${level} · ${t('settings.communityDefault')}` : level}
        </span>
      </span>
      {mute && <Badge icon="bell-off">{mute}</Badge>}
      <Button
        variant="secondary"
        size="sm"
        aria-label={`${t('settings.edit')}: ${community.name}`}
        onClick={() => openNotificationSettings({ kind: 'community', communityId: id })}
      >
        {t('settings.edit')}
      </Button>
    </li>
  )
}
