import type { Snowflake } from '@kelva/contract/records'
import { Button, Icon, IconButton, Segmented, useToast } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { SUBTITLE_LABELS, useLocalFileStore } from '../files/localFileStore'
import { FileButton } from './FileButton'
import './ownFiles.css'

const SUBTITLE_FILES = '.srt,.vtt,text/vtt'
const OFFSET_STEP_MS = 500
const TOAST_ID = 'cinema-subtitles'

interface SubtitlePickerProps {
  salonId: Snowflake
  /** Also lets the viewer show the subtitles earlier or later. */
  showOffset?: boolean
}

/** Subtitles of the viewer's own, shown on this device only. The others learn their language. */
export function SubtitlePicker({ salonId, showOffset = false }: SubtitlePickerProps) {
  const { t } = useI18nNamespace('cinema')
  const { toast, dismiss } = useToast()
  const name = useLocalFileStore((state) => state.subtitleName)
  const label = useLocalFileStore((state) => state.subtitleLabel)
  const { pickSubtitles, clearSubtitles, setLabel } = useLocalFileStore.getState()

  async function pick(file: File) {
    if (!(await pickSubtitles(file))) return toast({ id: TOAST_ID, tone: 'error', title: t('subs.invalid') })
    // The old error would cover the one of the next file.
    dismiss(TOAST_ID)
    if (useLocalFileStore.getState().subtitleLabel === null) setLabel(salonId, 'tr')
  }

  return (
    <div className="cin-subs">
      <div className="cin-file is-quiet">
        <FileButton
          inputLabel={t('subs.pick')}
          accept={SUBTITLE_FILES}
          onChoose={(file) => void pick(file)}
          variant="ghost"
        >
          {t(name === null ? 'subs.pick' : 'subs.change')}
        </FileButton>
        {name !== null && (
          <span className="cin-subs-name">
            <span className="qv-truncate" title={name}>
              {name}
            </span>
            <IconButton icon="close" size="sm" label={t('subs.off')} onClick={clearSubtitles} />
          </span>
        )}
      </div>
      {name !== null && (
        <Segmented
          label={t('subs.language')}
          options={SUBTITLE_LABELS.map((value) => ({ value, label: t(`subs.labels.${value}`) }))}
          value={label ?? 'tr'}
          onValueChange={(value) => setLabel(salonId, value)}
        />
      )}
      {name !== null && showOffset && <SubtitleOffset />}
    </div>
  )
}

function SubtitleOffset() {
  const { t } = useI18nNamespace('cinema')
  const offsetMs = useLocalFileStore((state) => state.offsetMs)
  const { setOffset } = useLocalFileStore.getState()
  return (
    <div role="group" aria-label={t('subs.offset')} className="cin-subs-offset">
      <Icon name="clock" size={16} />
      <output>{t('subs.offsetValue', { s: offsetText(offsetMs) })}</output>
      <Button size="sm" variant="ghost" onClick={() => setOffset(offsetMs - OFFSET_STEP_MS)}>
        {t('subs.earlier')}
      </Button>
      <Button size="sm" variant="ghost" onClick={() => setOffset(offsetMs + OFFSET_STEP_MS)}>
        {t('subs.later')}
      </Button>
      {offsetMs !== 0 && (
        <Button size="sm" variant="ghost" onClick={() => setOffset(0)}>
          {t('subs.reset')}
        </Button>
      )}
    </div>
  )
}

/** Half a second later reads +0,5 in both languages. */
const offsetText = (offsetMs: number) =>
  (offsetMs / 1000).toLocaleString('tr-TR', {
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
    signDisplay: 'exceptZero',
  })
