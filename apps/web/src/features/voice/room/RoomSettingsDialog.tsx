import type { Channel } from '@kelva/contract/records'
import { Button, Slider, Switch, useToast } from '@kelva/ui'
import { useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { channelSettingsPath } from '../../../core/communities/communityLinks'
import { hasPage } from '../../../core/routes/pages'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useDraft } from '../../../shell/parts/draft'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { SettingRow } from '../../../shell/settingsKit'
import { type RoomSettings, saveRoomSettings } from './api'

const DEFAULT_BITRATE = 64_000
const KBPS = { min: 8, max: 384, step: 8 }
const MAX_USERS = 99

interface RoomForm {
  kbps: number
  userLimit: number
  e2ee: boolean
}

/** The sound of a room and how many it takes. What others change meanwhile shows here, and is never sent back. */
export function RoomSettingsDialog({ channel, onClose }: { channel: Channel; onClose: () => void }) {
  const { t } = useTranslation('voice')
  const { toast } = useToast()
  const navigate = useNavigate()
  const errorText = useApiErrorText()
  const e2eeId = useId()
  const [isSaving, setIsSaving] = useState(false)
  const { bitrate = DEFAULT_BITRATE, userLimit = 0, e2ee = false } = channel
  const stored = useMemo<RoomForm>(
    () => ({ kbps: Math.round(bitrate / 1000), userLimit, e2ee }),
    [bitrate, userLimit, e2ee],
  )
  const { value = stored, changes, dirty, update } = useDraft(stored)
  const limitText = (count: number) => (count > 0 ? t('settingsModal.limit', { count }) : t('settingsModal.noLimit'))
  const settingsPath = channel.communityId && channelSettingsPath(channel.communityId, channel.id)

  async function save() {
    const { kbps, ...others } = changes
    const settings: RoomSettings = kbps === undefined ? others : { ...others, bitrate: kbps * 1000 }
    setIsSaving(true)
    try {
      await saveRoomSettings(channel.id, settings)
      toast({ id: 'room-settings', tone: 'success', title: t('settingsModal.saved') })
      onClose()
    } catch (error) {
      toast({ id: 'room-settings', tone: 'error', title: t('settingsModal.failed'), sub: errorText(error) })
      setIsSaving(false)
    }
  }

  return (
    <FormDialog
      title={t('settingsModal.title')}
      description={t('settingsModal.description', { name: channel.name })}
      submitLabel={t('settingsModal.save')}
      canSubmit={dirty}
      isSending={isSaving}
      onSubmit={() => void save()}
      onClose={onClose}
      otherAction={
        settingsPath && hasPage(settingsPath) ? (
          <Button
            variant="ghost"
            disabled={isSaving}
            onClick={() => {
              onClose()
              navigate(settingsPath)
            }}
          >
            {t('settingsModal.all')}
          </Button>
        ) : undefined
      }
    >
      <div className="room-setting">
        <div className="qv-t-label">{t('settingsModal.bitrate', { kbps: value.kbps })}</div>
        <Slider
          {...KBPS}
          width="100%"
          value={value.kbps}
          onValueChange={(kbps) => update({ kbps })}
          label={t('settingsModal.bitrateLabel')}
          format={(kbps) => `${kbps} kbps`}
        />
        <div className="qv-t-caption qv-c-3">{t('settingsModal.bitrateHelp')}</div>
      </div>
      <div className="room-setting">
        <div className="qv-t-label">{limitText(value.userLimit)}</div>
        <Slider
          max={MAX_USERS}
          width="100%"
          value={value.userLimit}
          onValueChange={(limit) => update({ userLimit: limit })}
          label={t('settingsModal.limitLabel')}
          format={(limit) => (limit > 0 ? String(limit) : t('settingsModal.noLimit'))}
        />
      </div>
      {channel.type !== 'STAGE' && (
        <SettingRow
          label={t('settingsModal.e2ee')}
          description={t('settingsModal.e2eeHelp')}
          controlId={e2eeId}
          control={
            <Switch
              id={e2eeId}
              checked={value.e2ee}
              onCheckedChange={(on) => update({ e2ee: on })}
              label={t('settingsModal.e2ee')}
            />
          }
        />
      )}
      <SettingRow
        label={t('settingsModal.region')}
        description={t('settingsModal.regionHelp')}
        control={<span className="qv-t-sm qv-c-2">{t('settingsModal.regionAuto')}</span>}
      />
    </FormDialog>
  )
}
