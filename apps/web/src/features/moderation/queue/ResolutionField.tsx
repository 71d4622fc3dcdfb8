import { LIMITS } from '@kelva/contract/limits'
import { TextArea } from '@kelva/ui'
import { useModerationI18n } from '../parts/texts'

/** The note that closes a report, for other moderators. */
export function ResolutionField({ value, onChange }: { value: string; onChange: (text: string) => void }) {
  const { t } = useModerationI18n()
  return (
    <TextArea
      label={t('resolution.label')}
      placeholder={t('resolution.placeholder')}
      rows={2}
      counter
      maxLength={LIMITS.reasonLength}
      value={value}
      onChange={(event) => onChange(event.target.value)}
    />
  )
}

/** As it is sent: no field when the text is empty. */
export const sentResolution = (text: string) => (text.trim() ? { resolution: text.trim() } : {})
