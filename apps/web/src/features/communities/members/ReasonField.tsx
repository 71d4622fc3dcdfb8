import { LIMITS } from '@kelva/contract/limits'
import { TextArea } from '@kelva/ui'
import { useTranslation } from 'react-i18next'

/** The reason as it is sent: undefined when the field is empty. */
export const sentReason = (text: string): string | undefined => text.trim() || undefined

/** Why a moderator acts; the audit log keeps it. */
export function ReasonField({ value, onChange }: { value: string; onChange: (text: string) => void }) {
  const { t } = useTranslation('community')
  return (
    <TextArea
      label={t('mod.reason')}
      placeholder={t('mod.reasonPlaceholder')}
      rows={2}
      maxLength={LIMITS.reasonLength}
      counter
      value={value}
      onChange={(event) => onChange(event.target.value)}
    />
  )
}
