import { CINEMA_RATE_LIMITS } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { Button, useToast } from '@kelva/ui'
import { useState } from 'react'
import { onAccountChange } from '../../../core/account/accountReset'
import { useRedrawAt } from '../../../core/hooks/runAt'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { cinemaApi } from '../api'
import { salonErrorText } from '../salonErrorText'
import { useSalonStore } from '../salonStore'
import { UnavailableButton } from '../UnavailableButton'

const TOAST_ID = 'cinema-no-copy'
/** The moment opens the button, not the one before. */
const MARGIN_MS = 50

/** When this person last told the owner of each salon; it outlives the panels. */
const noCopySentAt = new Map<Snowflake, number>()
onAccountChange(() => noCopySentAt.clear())

/** Tells the owner that this person has no copy of the film. */
export function NoCopyButton({ salonId }: { salonId: Snowflake }) {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const [isSending, setIsSending] = useState(false)
  const freeAt = (noCopySentAt.get(salonId) ?? Number.NEGATIVE_INFINITY) + CINEMA_RATE_LIMITS.noCopy.windowMs
  useRedrawAt(Number.isFinite(freeAt) ? freeAt + MARGIN_MS : null)

  async function tell() {
    const name = useSalonStore.getState().salon?.owner.displayName
    setIsSending(true)
    try {
      await cinemaApi.noCopy(salonId)
      noCopySentAt.set(salonId, Date.now())
      toast({
        id: TOAST_ID,
        tone: 'success',
        icon: 'bell',
        title: t('same.sent', { name }),
        sub: t('same.sentSub'),
      })
    } catch (error) {
      if (error instanceof ApiError && error.code === 'RATE_LIMITED') {
        noCopySentAt.set(salonId, Date.now())
        toast({ id: TOAST_ID, tone: 'info', icon: 'clock', title: t('same.wait') })
      } else toast({ id: TOAST_ID, tone: 'error', title: salonErrorText(error, t('same.failed')) })
    } finally {
      setIsSending(false)
    }
  }

  if (freeAt > Date.now()) {
    return (
      <UnavailableButton size="sm" variant="ghost" icon="check" reason={t('same.wait')}>
        {t('same.sentShort')}
      </UnavailableButton>
    )
  }
  return (
    <Button size="sm" variant="ghost" icon="help" loading={isSending} onClick={() => void tell()}>
      {t('same.missing')}
    </Button>
  )
}
