import { MISSING, useStaffI18n } from '../kit'

/** The name of a payment provider. An unknown one is shown by its code. */
export function useProviderName(): (provider: string | null) => string {
  const { t } = useStaffI18n()
  return (provider) => (provider ? t(`payments.providers.${provider}`, { defaultValue: provider }) : MISSING)
}
