/*
 * Edits a room's bitrate, user limit and encryption switch in a draft laid over the channel's
 * stored values. The channel is turned into form values, the controls change the draft through
 * `update`, and submitting runs `save`, which hands the fields to `store` for the request. The
 * bitrate is converted on both ways, since the form works in kbps and the channel in bits per
 * second. Stage channels get no encryption switch, and the region is plain text.
 */
import type { Channel } from '@kelva/contract/records'
import { Button, Slider, Switch } from '@kelva/ui'
import { useId, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { channelSettingsPath } from '../../../core/communities/communityLinks'
import { hasPage } from '../../../core/routes/pages'
import { useDraft } from '../../../shell/parts/draft'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useAction } from '../../../shell/parts/useAction'
import { SettingRow } from '../../../shell/settingsKit'
import { saveRoomSettings } from './api'

/**
 * In bits per second, unlike `KBPS` below; a channel without a bitrate therefore appears as 64 on
 * the slider.
 */
const DEFAULT_BITRATE = 64_000
const KBPS = { min: 8, max: 384, step: 8 }
const MAX_USERS = 99

interface RoomForm {
  kbps: number
  /**
   * 0 means no limit, which is also the value for a channel that has none set.
   */
  userLimit: number
  e2ee: boolean
}

/** The sound quality and the size of a room. Changes by others appear here, and are never sent back. */
export function RoomSettingsDialog({ channel, onClose }: { channel: Channel; onClose: () => void }) {
  const { t } = useTranslation('voice')
  const navigate = useNavigate()
  const e2eeId = useId()
  const { isBusy, run } = useAction(t('settingsModal.failed'))
  const { bitrate = DEFAULT_BITRATE, userLimit = 0, e2ee = false } = channel
  // Memoised on the three plain values, so a new channel object with the same settings does not
  // give `useDraft` a new base. Rounding makes whole kbps: 96,500 becomes 97.
  const stored = useMemo<RoomForm>(
    () => ({ kbps: Math.round(bitrate / 1000), userLimit, e2ee }),
    [bitrate, userLimit, e2ee],
  )
  const { value = stored, dirty, update, save } = useDraft(stored)
  const limitText = (count: number) => (count > 0 ? t('settingsModal.limit', { count }) : t('settingsModal.noLimit'))
  // Falsy for a channel outside a community. The button to the full settings needs this path and
  // also a page registered for it.
  const settingsPath = channel.communityId && channelSettingsPath(channel.communityId, channel.id)

  // Takes part of the form, and leaves the bitrate out of the request when `kbps` is absent, so a
  // rounded value is not written over the exact one. A `kbps` of 96 is sent as 96,000.
  const store = ({ kbps, ...others }: Partial<RoomForm>) =>
    saveRoomSettings(channel.id, kbps === undefined ? others : { ...others, bitrate: kbps * 1000 })
  const submit = () =>
    run(() => save(store), {
      // Closes the dialog and returns the message for `run`; failures use the text given to
      // `useAction`.
      done() {
        onClose()
        return t('settingsModal.saved')
      },
    })

  return (
    <FormDialog
      title={t('settingsModal.title')}
      description={t('settingsModal.description', { name: channel.name })}
      submitLabel={t('settingsModal.save')}
      canSubmit={dirty}
      isSending={isBusy}
      onSubmit={() => void submit()}
      onClose={onClose}
      otherAction={
        settingsPath && hasPage(settingsPath) ? (
          <Button
            variant="ghost"
            disabled={isBusy}
            onClick={() => {
              // Closes first, so the dialog does not stay over the settings page. Nothing is saved
              // on this way out.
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
