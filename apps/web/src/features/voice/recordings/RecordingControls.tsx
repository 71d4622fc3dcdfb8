/*
 * Offers a menu that starts a recording of the room and a button that opens the list of its
 * recordings, each under its own permission. The menu gives way while a recording exists. Starting
 * one changes nothing locally; the new recording comes back through the `recording` prop, which
 * then removes the menu.
 */
import type { Channel, LiveRecording, RecordingMode, Snowflake } from '@kelva/contract/records'
import { Button, IconButton, Menu, type MenuItem, useTopbarContext } from '@kelva/ui'
import { openModal } from '../../../core/frame/shellStores'
import { usePlatformConfig } from '../../../core/server/platformConfig'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { startRecording, useRecordingErrorText } from './api'

interface RecordingControlsProps {
  channel: Pick<Channel, 'id' | 'e2ee'>
  communityId: Snowflake
  /** The user is connected to this room. */
  here: boolean
  canRecord: boolean
  canList: boolean
  /**
   * Null and undefined both count as no recording, so either one leaves the record button in
   * place.
   */
  recording: LiveRecording | null | undefined
}

/** The menu for recording a room, and for its recordings. */
export function RecordingControls({
  channel,
  communityId,
  here,
  canRecord,
  canList,
  recording,
}: RecordingControlsProps) {
  const { t } = useI18nNamespace('recordings')
  const openList = () => openModal({ kind: 'recordings', communityId, channelId: channel.id })
  return (
    <>
      {canRecord && !recording && <RecordButton channel={channel} here={here} />}
      {canList && <IconButton icon="list" label={t('controls.list')} onClick={openList} />}
    </>
  )
}

function RecordButton({ channel, here }: Pick<RecordingControlsProps, 'channel' | 'here'>) {
  const { t } = useI18nNamespace('recordings')
  const { compact } = useTopbarContext()
  const { isBusy, run } = useAction(useRecordingErrorText())
  const hasPictures = usePlatformConfig(({ features }) => features.video || features.screenShare)
  // One value both disables the entries and explains why. Encryption is checked first, so someone
  // outside an encrypted room is not told to join, which would not help. Null means that recording
  // can start, and the entries then show their normal help text.
  const obstacle = channel.e2ee ? t('controls.e2ee') : here ? null : t('controls.joinFirst')
  const entry = (mode: RecordingMode): MenuItem => ({
    id: mode,
    icon: mode === 'video' ? 'video' : 'voice',
    label: t(`controls.${mode}`),
    disabled: obstacle !== null,
    meta: obstacle ?? t(`controls.${mode}Help`),
    // The recording itself is shown everywhere as soon as the server reports it.
    onSelect: () => void run(() => startRecording(channel.id, mode)),
  })
  // The video entry appears only if the platform offers video or screen sharing. A compact top bar
  // gets an icon without text, which is disabled while the request runs; the full button shows
  // that it is loading.
  return (
    <Menu
      align="end"
      label={t('controls.start')}
      items={[{ head: t('controls.start') }, entry('audio'), hasPictures && entry('video')]}
    >
      {compact ? (
        <IconButton icon="voice" label={t('controls.record')} disabled={isBusy} />
      ) : (
        <Button size="sm" variant="secondary" icon="voice" loading={isBusy}>
          {t('controls.record')}
        </Button>
      )}
    </Menu>
  )
}
