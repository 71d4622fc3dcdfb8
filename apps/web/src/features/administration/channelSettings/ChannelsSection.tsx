import type { Channel, Snowflake } from '@kelva/contract/records'
import { Button, EmptyState, Icon, joinClassNames, Tooltip } from '@kelva/ui'
import { memo } from 'react'
import { Link } from 'react-router'
import { channelIcon } from '../../../core/communities/channelIcons'
import { channelSettingsPath } from '../../../core/communities/communityLinks'
import { openModal } from '../../../core/frame/shellStores'
import { isPrivateChannel } from '../../../core/realtime/permissions'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { useChannelTree } from '../channels'
import type { SectionProps } from '../sections'
import { useWayBack, type WayBack } from './useWayBack'
import '../lists.css'
import './channelSettings.css'

/** All channels as the sidebar orders them, each leading to its own settings. */
export function ChannelsSection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const wayBack = useWayBack()
  const { loose, categories } = useChannelTree(communityId)
  const row = (channel: Channel, nested = false) => (
    <ChannelListRow key={channel.id} communityId={communityId} channel={channel} nested={nested} wayBack={wayBack} />
  )
  return (
    <>
      <div className="adm-toolbar">
        <p className="qv-t-body qv-c-2">{t('channels.lead')}</p>
        <div className="chs-create">
          <Button
            variant="secondary"
            icon="category"
            onClick={() => openModal({ kind: 'create-category', communityId })}
          >
            {t('channels.createCategory')}
          </Button>
          <Button icon="plus" onClick={() => openModal({ kind: 'create-channel', communityId })}>
            {t('channels.createChannel')}
          </Button>
        </div>
      </div>
      {loose.length + categories.length === 0 ? (
        <EmptyState
          kind="no-messages"
          size={120}
          headingLevel={3}
          title={t('channels.emptyTitle')}
          description={t('channels.emptyDescription')}
        />
      ) : (
        <div role="group" aria-label={t('channels.listLabel')}>
          {loose.map((channel) => row(channel))}
          {categories.map(({ category, channels }) => (
            <div key={category.id} role="group" aria-label={category.name} className="chs-category">
              {row(category)}
              {channels.map((channel) => row(channel, true))}
              {channels.length === 0 && <p className="qv-t-sm qv-c-3">{t('channels.emptyCategory')}</p>}
            </div>
          ))}
        </div>
      )}
    </>
  )
}

interface ChannelListRowProps {
  communityId: Snowflake
  channel: Channel
  /** Inside of a category. */
  nested: boolean
  wayBack: WayBack
}

/** Any message changes its channel's record, and must not render all the other rows. */
const ChannelListRow = memo(function ChannelListRow({ communityId, channel, nested, wayBack }: ChannelListRowProps) {
  const { t } = useCommunitySettingsI18n()
  const { id, type, name } = channel
  const isCategory = type === 'CATEGORY'
  return (
    <Link
      to={channelSettingsPath(communityId, id)}
      state={wayBack}
      aria-label={t('channels.openSettings', { name })}
      className={joinClassNames('chs-row', isCategory && 'chs-row--category', nested && 'chs-row--nested')}
    >
      <Icon name={channelIcon(type)} size={isCategory ? 14 : 18} />
      <span className="qv-truncate">{name}</span>
      {isPrivateChannel(channel) && (
        <Tooltip content={t('channels.private')}>
          <span role="img" aria-label={t('channels.private')} className="chs-lock">
            <Icon name="lock" size={14} />
          </span>
        </Tooltip>
      )}
      <span className="qv-t-caption qv-c-3 chs-type">{t(`channels.types.${type}`, { defaultValue: '' })}</span>
      <Icon name="settings" size={16} />
    </Link>
  )
})
