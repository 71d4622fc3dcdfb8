import { Icon } from '@kelva/ui'
import '@kelva/ui/components/NavRow/NavRow.css'
import type { Channel, Snowflake } from '@kelva/contract/records'
import { Suspense, useState } from 'react'
import { Navigate, useLocation, useParams } from 'react-router'
import { channelSettingsPath } from '../../../core/communities/communityLinks'
import { selectRealChannelPermissions } from '../../../core/communities/rolePreview'
import { openModal } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { isInAppPath } from '../../../core/routes/inAppPath'
import { ContentSkeleton } from '../../../core/routes/placeholders'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { useLeaveGuard } from '../../../shell/parts/unsaved'
import { SettingsFrame } from '../../../shell/settingsFrame/SettingsFrame'
import { useLeaveSettings } from '../../../shell/settingsFrame/useLeaveSettings'
import { SettingsSkeleton } from '../../../shell/settingsKit'
import { isVoiceChannel } from './channelDraft'
import { CHANNEL_SETTINGS_SCREENS, type ChannelSettingsSectionId, visibleChannelSections } from './sections'

/** The settings of one channel or category, as far as the user may change them. */
export function ChannelSettingsPage() {
  const { communityId = '', channelId = '' } = useParams()
  const isReady = useGatewayStore((state) => state.ready)
  if (!isReady) return <ContentSkeleton />
  return <OneChannel key={communityId} communityId={communityId} channelId={channelId} />
}

function OneChannel({ communityId, channelId }: Record<'communityId' | 'channelId', Snowflake>) {
  const channel = useGatewayStore((state) => state.channels[channelId])
  const isMember = useGatewayStore((state) => communityId in state.communities)
  const [wasMember] = useState(isMember)
  // A role preview that is still running ends here.
  const rights = useGatewayStore((state) => selectRealChannelPermissions(state, channelId))
  // The shell leads home from a community that is gone, and so must this page: the later of the two would win.
  if (!isMember && wasMember) return <Navigate to="/home" replace />
  if (channel?.communityId !== communityId) return <Navigate to={`/c/${communityId}`} replace />
  const sections = visibleChannelSections(channel, rights)
  if (sections.length === 0) return <Navigate to={pageOf(communityId, channel)} replace />
  return <Settings key={channelId} communityId={communityId} channel={channel} sections={sections} />
}

/** A category has no page of its own. */
const pageOf = (communityId: Snowflake, { type, id }: Channel) =>
  type === 'CATEGORY' ? `/c/${communityId}` : `/c/${communityId}/${id}`

interface SettingsProps {
  communityId: Snowflake
  channel: Channel
  sections: readonly ChannelSettingsSectionId[]
}

function Settings({ communityId, channel, sections }: SettingsProps) {
  const { t } = useI18nNamespace('community')
  const common = useCommunitySettingsI18n()
  const { id: channelId, name, type } = channel
  const path = channelSettingsPath(communityId, channelId)
  const close = useClose(path, pageOf(communityId, channel))
  const isCategory = type === 'CATEGORY'
  const title = isCategory ? `${name} · ${t('channelSettings.category')}` : isVoiceChannel(channel) ? name : `#${name}`
  const deleteLabel = t(isCategory ? 'channelSettings.deleteCategory' : 'channelSettings.delete')
  const groups = [
    {
      id: 'channel',
      title,
      sections: sections.map((id) => ({
        id,
        title: t(`channelSettings.sections.${id}`),
        wide: id === 'permissions' || id === 'integrations',
      })),
    },
    {
      id: 'danger',
      title: common.t('nav.groups.danger'),
      ruled: true,
      sections: [],
      more: sections.includes('overview') && (
        <button
          type="button"
          className="qv-navrow is-danger"
          onClick={() => openModal({ kind: 'delete-channel', channelId })}
        >
          <span className="qv-truncate">{deleteLabel}</span>
          <Icon name="delete" size={16} />
        </button>
      ),
    },
  ]
  return (
    <SettingsFrame
      path={path}
      groups={groups}
      texts={{
        nav: t('channelSettings.nav'),
        list: t(isCategory ? 'channelSettings.titleCategory' : 'channelSettings.title', { name }),
        back: t('channelSettings.nav'),
        close: t('channelSettings.close'),
      }}
      keepsAddress
      onClose={close}
    >
      {(id) => <Section id={id as ChannelSettingsSectionId} communityId={communityId} channel={channel} />}
    </SettingsFrame>
  )
}

function Section({ id, communityId, channel }: Omit<SettingsProps, 'sections'> & { id: ChannelSettingsSectionId }) {
  const Screen = CHANNEL_SETTINGS_SCREENS[id]
  useLeaveGuard()
  return (
    <Suspense fallback={<SettingsSkeleton />}>
      <Screen communityId={communityId} channelId={channel.id} channel={channel} />
    </Suspense>
  )
}

/** Returns to the page that opened the settings, unless that was another channel's settings. */
function useClose(path: string, ownPage: string): () => void {
  const { backTo, thenBackTo } = useLocation().state ?? {}
  const isUsable = typeof backTo === 'string' && isInAppPath(backTo) && !backTo.includes('/channels/')
  const state = isUsable && thenBackTo ? { backTo: thenBackTo } : undefined
  return useLeaveSettings(path, isUsable ? backTo : ownPage, state)
}
