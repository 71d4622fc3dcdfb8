import type { Webhook } from '@kelva/contract/integrations'
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, Icon, Skeleton } from '@kelva/ui'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsBlock, SettingsSectionLink } from '../../../shell/settingsKit'
import { settingsKeys, useCommunityWebhooks } from '../api'
import { useInvalidateOnDispatch } from '../realtime'
import type { SectionProps } from '../sections'
import { useChannelLabel } from '../webhooks/useChannelLabel'
import '@kelva/ui/components/Button/Button.css'
import '@kelva/ui/components/Card/Card.css'
import '../lists.css'
import './integrations.css'

const EVENTS = ['WEBHOOKS_UPDATE'] as const

/** The webhooks and followed channels of the community. */
export function IntegrationsSection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const query = useCommunityWebhooks(communityId)
  useInvalidateOnDispatch(communityId, EVENTS, settingsKeys.webhooks(communityId))
  const followed = query.data?.filter(({ type }) => type === 'FOLLOWER') ?? []
  return (
    <>
      <p className="qv-t-body qv-c-2 adm-list-lead">{t('integrations.lead')}</p>
      <div className="qv-card adm-row adm-integration">
        <Icon name="link" size={22} />
        <div className="adm-row-text">
          <h2 className="qv-t-label">{t('integrations.webhooksTitle')}</h2>
          <div className="qv-t-sm">
            <WebhookCount query={query} />
          </div>
          <p className="qv-t-caption qv-c-3">{t('integrations.webhooksHelp')}</p>
        </div>
        <SettingsSectionLink
          communityId={communityId}
          section="webhooks"
          className="qv-btn qv-btn--secondary qv-btn--sm"
        >
          {t('integrations.manageWebhooks')}
        </SettingsSectionLink>
      </div>
      {followed.length > 0 && (
        <SettingsBlock
          id="integrations-follows"
          title={t('integrations.followsTitle')}
          description={t('integrations.followsDescription')}
        >
          <ul className="adm-rows" aria-labelledby="integrations-follows-title">
            {followed.map((webhook) => (
              <li key={webhook.id} className="adm-row">
                <Avatar src={webhook.avatarUrl} name={webhook.name} size={32} decorative />
                <div className="adm-row-text">
                  <span className="qv-t-label">{webhook.name}</span>
                  <Destination channelId={webhook.channelId} />
                </div>
              </li>
            ))}
          </ul>
        </SettingsBlock>
      )}
    </>
  )
}

function WebhookCount({ query: { data, isError } }: { query: { data?: Webhook[]; isError: boolean } }) {
  const { t } = useCommunitySettingsI18n()
  if (data) return t('integrations.webhooksCount', { count: data.filter(({ type }) => type === 'INCOMING').length })
  return isError ? t('integrations.webhooksUnknown') : <Skeleton w={72} h={10} />
}

function Destination({ channelId }: { channelId: Snowflake }) {
  const { t } = useCommunitySettingsI18n()
  const channel = useChannelLabel(channelId)
  return <span className="qv-t-sm qv-c-3">{t('integrations.followInto', { channel })}</span>
}
