import { MUTE_DURATIONS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { Button, RadioGroup } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { openNotificationSettings } from '../../core/frame/shellStores'
import { mutePresetLabel, muteUntilLabel } from '../../core/notifications/mutes'
import { useLevelOptions, useTargetSetting } from './useTarget'
import './notificationSettings.css'

interface ChannelNotificationPanelProps {
  channelId: Snowflake
  /** Absent for a conversation. */
  communityId?: Snowflake
  onClose: () => void
}

/** The quick notification settings of a channel. */
export function ChannelNotificationPanel({ channelId, communityId, onClose }: ChannelNotificationPanelProps) {
  const { t } = useTranslation('notifications')
  const target = { kind: 'channel', channelId, communityId: communityId ?? null } as const
  const { setting, isMuted, change, mute } = useTargetSetting(target)
  const options = useLevelOptions(target)

  function openAll() {
    onClose()
    openNotificationSettings(target)
  }

  return (
    // Muting moves everything below it, so the second click of a double click would end the mute again.
    <div className="nset-panel" onClickCapture={(event) => event.detail > 1 && event.stopPropagation()}>
      <div>
        <h2 className="qv-t-h3">{t('topbar.settings')}</h2>
        {isMuted && <p className="qv-t-caption qv-c-3">{muteUntilLabel(setting)}</p>}
      </div>
      {isMuted ? (
        <Button variant="secondary" size="sm" icon="bell" onClick={() => mute(false)}>
          {t('mute.unmute')}
        </Button>
      ) : (
        <div role="group" aria-label={t('topbar.muteFor')}>
          <p className="qv-t-caption qv-c-3">{t('topbar.muteFor')}</p>
          <div className="nset-presets">
            {MUTE_DURATIONS.map((minutes) => (
              <Button key={minutes} variant="secondary" size="sm" onClick={() => mute(minutes)}>
                {mutePresetLabel(minutes)}
              </Button>
            ))}
          </div>
        </div>
      )}
      <hr className="qv-hr" />
      <RadioGroup
        label={t('modal.level')}
        value={setting?.level ?? 'INHERIT'}
        options={options}
        onValueChange={(level) => change({ level })}
      />
      <Button variant="ghost" size="sm" iconRight="chevron-right" onClick={openAll}>
        {t('topbar.all')}
      </Button>
    </div>
  )
}
