import { MUTE_DURATIONS } from '@kelva/contract/limits'
import { Button, Modal, RadioGroup, SelectField, Switch } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  mutePresetLabel,
  muteUntilLabel,
  type NotificationTarget,
  notificationTarget,
} from '../../core/notifications/mutes'
import { resetNotificationSetting } from '../../core/notifications/notifications'
import { useNotificationSave } from '../../core/notifications/useNotificationSave'
import { SettingRow, SwitchRow } from '../../shell/settingsKit'
import { useLevelOptions, useTargetNames, useTargetSetting } from './useTarget'
import './notificationSettings.css'

interface NotificationSettingsModalProps {
  target: NotificationTarget
  onClose: () => void
}

/** The notification settings of one community, category or channel. Every change is saved at once. */
export function NotificationSettingsModal({ target, onClose }: NotificationSettingsModalProps) {
  const { t } = useTranslation('notifications')
  const { name, community } = useTargetNames(target)
  const { setting, change } = useTargetSetting(target)
  const options = useLevelOptions(target)
  const save = useNotificationSave()
  const isCommunity = target.kind === 'community'
  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={t('modal.title')}
      description={!isCommunity && community ? `${name} · ${community}` : name}
      footer={
        <>
          <Button
            variant="ghost"
            disabled={!setting}
            onClick={() => void save(resetNotificationSetting(notificationTarget(target).targetId))}
          >
            {t('modal.reset')}
          </Button>
          <Button onClick={onClose}>{t('modal.done')}</Button>
        </>
      }
    >
      <div className="nset">
        <MuteBlock target={target} />
        <section>
          <h3 className="qv-t-label">{t('modal.level')}</h3>
          <RadioGroup
            label={t('modal.level')}
            value={setting?.level ?? 'INHERIT'}
            options={options}
            onValueChange={(level) => change({ level })}
          />
        </section>
        <section>
          <h3 className="qv-t-label">{t('modal.more')}</h3>
          {isCommunity &&
            (['suppressEveryone', 'suppressRoles'] as const).map((field) => (
              <SwitchRow
                key={field}
                label={t(`modal.${field}`)}
                description={t(`modal.${field}Hint`)}
                checked={setting?.[field] ?? false}
                onChange={(next) => change({ [field]: next })}
              />
            ))}
          <SwitchRow
            label={t('modal.mobilePush')}
            description={t('modal.mobilePushHint')}
            checked={setting?.mobilePush ?? true}
            onChange={(mobilePush) => change({ mobilePush })}
          />
        </section>
      </div>
    </Modal>
  )
}

function MuteBlock({ target }: { target: NotificationTarget }) {
  const { t } = useTranslation('notifications')
  const { name, isCategory } = useTargetNames(target)
  const { setting, isMuted, mute } = useTargetSetting(target)
  const [minutes, setMinutes] = useState<number | null>(null)
  const [hasChosen, setHasChosen] = useState(false)
  // Only the end of an earlier mute is known, so none of the choices is selected.
  const isOlderMute = isMuted && !hasChosen && !!setting?.muteUntil
  const kind = target.kind === 'community' ? 'Community' : isCategory ? 'Category' : 'Channel'

  function choose(next: number | null) {
    setMinutes(next)
    setHasChosen(true)
    if (isMuted) mute(next)
  }

  return (
    <section>
      <SettingRow
        label={t(`modal.mute${kind}`, { name })}
        description={muteUntilLabel(setting) ?? t('modal.muteHint')}
        controlId="nset-mute"
        control={
          <Switch
            id="nset-mute"
            label={t('modal.muteSwitch')}
            checked={isMuted}
            onCheckedChange={(wanted) => mute(wanted && minutes)}
          />
        }
      />
      <SelectField
        label={t('modal.duration')}
        value={isOlderMute ? 'older' : (minutes ?? '')}
        onChange={(event) => choose(event.target.value ? Number(event.target.value) : null)}
      >
        {isOlderMute && <option value="older">{muteUntilLabel(setting)}</option>}
        {MUTE_DURATIONS.map((duration) => (
          <option key={duration} value={duration ?? ''}>
            {mutePresetLabel(duration)}
          </option>
        ))}
      </SelectField>
    </section>
  )
}
