import { useStaffI18n } from '../kit'

/** The name of an earning rule. An unknown rule is shown by its code. */
export function useRuleName(): (code: string) => string {
  const { t } = useStaffI18n()
  return (code) => t(`economy.rules.names.${code}`, { defaultValue: code })
}
