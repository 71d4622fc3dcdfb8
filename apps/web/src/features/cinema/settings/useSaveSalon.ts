import type { Salon } from '@kelva/contract/cinema'
import { useToast } from '@kelva/ui'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { SalonPatch } from '../api'
import { changeSalon } from '../changeSalon'

const TOAST_ID = 'cinema-settings'

/** Takes a function of the newest salon for settings that are sent whole. Resolves after success or a shown failure. */
export type SaveSalon = (change: SalonPatch | ((newest: Salon) => SalonPatch)) => Promise<void>

/** Saves a change at once for everybody. The controls follow the salon, so a refused change leaves them as they were. */
export function useSaveSalon(salon: Salon): SaveSalon {
  const { t } = useI18nNamespace('cinema')
  const { toast, dismiss } = useToast()
  return (change) => {
    dismiss(TOAST_ID)
    return changeSalon(salon, change).catch((error: unknown) => {
      toast({ id: TOAST_ID, tone: 'error', title: actionErrorText(error, t('settings.failed')) })
    })
  }
}
