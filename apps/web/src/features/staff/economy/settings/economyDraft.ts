import type { EconomyMode, EconomySettings } from '@kelva/contract/staff/settings'

const NO_CODES = { epinTryEnabled: false, zelRedeemEpinEnabled: false }

export const canSell = (mode: EconomyMode) => mode === 'staff' || mode === 'live'

/** Nothing is sold while nobody has ZEL. Coming back to a mode in which it is opens nothing by itself. */
export const withMode = (settings: EconomySettings, mode: EconomyMode): EconomySettings => ({
  ...settings,
  mode,
  ...(!canSell(mode) && { marketEnabled: false, ...NO_CODES }),
})

/** Codes are sold in the market only. */
export const withMarket = (settings: EconomySettings, marketEnabled: boolean): EconomySettings => ({
  ...settings,
  marketEnabled,
  ...(!marketEnabled && NO_CODES),
})
