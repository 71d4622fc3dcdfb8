import type { RaidAlert } from '@kelva/contract/moderation'
import { hasPermission, PERMISSION_FLAGS } from '@kelva/contract/permissions'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { Button, Icon, IconButton } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { Link, useLocation } from 'react-router'
import { selectRealPermissions } from '../../core/communities/rolePreview'
import { serverNow } from '../../core/gateway/serverNow'
import { useGatewayStore } from '../../core/realtime/store'
import { formatDateTimeLong } from '../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../core/texts/i18n'
import { useAction } from '../../shell/parts/useAction'
import { moderationKeys } from './keys'
import { saveSafetySettings } from './safety/api'

const RAID_PAUSE_MS = 3_600_000

interface RaidAlertCardProps {
  alert: RaidAlert
  /** Called after invites have been paused until then. */
  onPause: (until: IsoTime) => void
  onClose: () => void
}

/** Warns that too many people join at once, and lets managers pause invites. */
export function RaidAlertCard({ alert, onPause, onClose }: RaidAlertCardProps) {
  const { communityId, joinsLastMinute: joins, threshold, invitesPausedUntil } = alert
  const { t } = useI18nNamespace('moderation')
  const language = useLanguage()
  const { pathname } = useLocation()
  const name = useGatewayStore((state) => state.communities[communityId]?.name)
  const canManage = useGatewayStore((state) =>
    hasPermission(selectRealPermissions(state, communityId), PERMISSION_FLAGS.MANAGE_COMMUNITY),
  )
  const { isPausing, pause } = usePause(communityId, onPause)
  if (!name) return null

  const isPaused = invitesPausedUntil !== null && Date.parse(invitesPausedUntil) > Date.now()
  return (
    <div role="alert" className="mod-raid">
      <Icon name="warning" size={20} />
      <div className="mod-raid-text">
        <p className="qv-t-label">{`${name} — ${t('raid.title', { joins, threshold })}`}</p>
        <p className="qv-t-caption qv-c-2">
          {isPaused
            ? t('raid.pausedUntil', { date: formatDateTimeLong(new Date(invitesPausedUntil), language) })
            : t('raid.help')}
        </p>
        {canManage && (
          <div className="mod-raid-actions">
            {!isPaused && (
              <Button size="sm" variant="danger" icon="lock" loading={isPausing} onClick={() => void pause()}>
                {t('raid.pause')}
              </Button>
            )}
            <Link
              to={`/c/${communityId}/settings/security#cs-sec-raid`}
              state={{ backTo: pathname }}
              className="qv-btn qv-btn--secondary qv-btn--sm"
              onClick={onClose}
            >
              {t('raid.settings')}
            </Link>
          </div>
        )}
      </div>
      <IconButton size="sm" icon="close" label={t('raid.close')} onClick={onClose} />
    </div>
  )
}

function usePause(communityId: Snowflake, onPause: (until: IsoTime) => void) {
  const { t } = useI18nNamespace('moderation')
  const queryClient = useQueryClient()
  const { isBusy: isPausing, run } = useAction()

  async function save() {
    const until = new Date((await serverNow()) + RAID_PAUSE_MS).toISOString()
    const { invitesPausedUntil } = await saveSafetySettings(queryClient, communityId, { invitesPausedUntil: until })
    return invitesPausedUntil ?? until
  }
  function pause() {
    return run(save, {
      done: (until) => {
        onPause(until)
        void queryClient.invalidateQueries({ queryKey: moderationKeys.summary(communityId) })
        return t('raid.paused')
      },
    })
  }
  return { isPausing, pause }
}
