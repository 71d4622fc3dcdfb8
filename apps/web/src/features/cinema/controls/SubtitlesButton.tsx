/*
 * Shows the button that opens the subtitle picker above the controls, and names the loaded
 * subtitles on it. The label comes from the local file store, while the salon decides which
 * control appears: for a YouTube source the picker gives way to an unavailable button with a
 * reason.
 */
import type { Salon } from '@kelva/contract/cinema'
import { Button, ResponsivePopover } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { SUBTITLE_LABELS, useLocalFileStore } from '../files/localFileStore'
import { SubtitlePicker } from '../ownFiles/SubtitlePicker'
import { UnavailableButton } from '../UnavailableButton'
import '../panels.css'

/** Subtitles of the viewer's own file. Those of a video site are switched in its player. */
export function SubtitlesButton({ salon }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  // Without a subtitle name the selector yields that empty value, so a label alone never reaches
  // the button.
  const label = useLocalFileStore(({ subtitleName, subtitleLabel }) => subtitleName && subtitleLabel)
  if (salon.sourceType === 'youtube') {
    return (
      <UnavailableButton variant="ghost" reason={t('controls.subtitlesYoutube')}>
        {t('controls.subtitlesOnYoutube')}
      </UnavailableButton>
    )
  }
  // A label outside SUBTITLE_LABELS uses the text for 'other'.
  const short = SUBTITLE_LABELS.find((value) => value === label) ?? 'other'
  return (
    <ResponsivePopover
      side="top"
      align="end"
      label={t('subs.title')}
      className="cin-popover"
      trigger={
        <Button variant="ghost">
          {label ? t('controls.subtitlesLabel', { label: t(`subs.short.${short}`) }) : t('controls.subtitles')}
        </Button>
      }
    >
      <SubtitlePicker salonId={salon.id} showOffset />
    </ResponsivePopover>
  )
}
