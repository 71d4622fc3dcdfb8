import { useStaffI18n } from '../kit'

/** What an earning rule is called. One that this page does not know yet goes by its code. */
export function useRuleName(): (code: string) => string {
  const { t } = useStaffI18n()
  return (code) => t(`economy.rules.names.${code}`, { defaultValue: code })
}
