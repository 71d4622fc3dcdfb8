import { Banner } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import './dialogForms.css'

/** Warns at the end of a dialog's form that saving would overwrite what somebody else has just written. */
export function OvertakenNote({ isOvertaken }: { isOvertaken: boolean }) {
  const { t } = useTranslation('common')
  return (
    isOvertaken && (
      <Banner tone="warning" icon="edit" className="dialog-overtaken">
        {t('overtaken')}
      </Banner>
    )
  )
}
