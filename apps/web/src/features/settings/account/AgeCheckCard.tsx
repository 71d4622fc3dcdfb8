import { Badge, Button, Tooltip } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { SettingsBlock } from '../../../shell/settingsKit'
import { AgeCheckDialog } from './AgeCheckDialog'
import { type AgeCheckStatus, readAgeCheck } from './api'
import { useDayText } from './useDayText'
import { useStatus } from './useStatus'

const NOT_OFFERED: AgeCheckStatus = { available: false, verified: false, verifiedAt: null, adult: false }

/** Proves once that the user is of age, which some purchases require. */
export function AgeCheckCard() {
  const { t } = useTranslation('settings')
  const dayText = useDayText()
  const [status, setStatus] = useStatus(readAgeCheck, NOT_OFFERED)
  const [isOpen, setIsOpen] = useState(false)
  if (!status?.available && !status?.verified) return null

  const { verified, adult, available } = status
  const help = verified ? 'account.age.verifiedHelp' : adult ? 'account.age.help' : 'account.age.adultOnly'
  return (
    <SettingsBlock
      id="us-account-age"
      title={
        <>
          {t('account.age.title')} {verified && <Badge tone="success">{t('account.age.verified')}</Badge>}
        </>
      }
      description={t(help, { date: dayText(status.verifiedAt) })}
      actions={
        !verified &&
        (available && adult ? (
          <Button variant="secondary" icon="shield" onClick={() => setIsOpen(true)}>
            {t('account.age.start')}
          </Button>
        ) : (
          <Tooltip content={t('account.age.adultOnly')}>
            <Button variant="secondary" icon="shield" aria-disabled>
              {t('account.age.start')}
            </Button>
          </Tooltip>
        ))
      }
    >
      {isOpen && (
        <AgeCheckDialog
          onVerified={(answer) => {
            setStatus(answer)
            setIsOpen(false)
          }}
          onClose={() => setIsOpen(false)}
        />
      )}
    </SettingsBlock>
  )
}
