import { MISSING, useStaffI18n } from '../kit'

/** What a payment provider is called. One that this page does not know yet goes by its code. */
export function useProviderName(): (provider: string | null) => string {
  const { t } = useStaffI18n()
  return (provider) => (provider ? t(`payments.providers.${provider}`, { defaultValue: provider }) : MISSING)
}
