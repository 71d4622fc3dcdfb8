import type { EconomyMode, EconomySettings } from '@kelva/contract/staff/settings'

const NO_CODES = { epinTryEnabled: false, zelRedeemEpinEnabled: false }

export const canSell = (mode: EconomyMode) => mode === 'staff' || mode === 'live'

/** In modes without ZEL nothing is sold. Returning to another mode does not start the sale again. */
export const withMode = (settings: EconomySettings, mode: EconomyMode): EconomySettings => ({
  ...settings,
  mode,
  ...(!canSell(mode) && { marketEnabled: false, ...NO_CODES }),
})

/** Codes are sold only in the market. */
export const withMarket = (settings: EconomySettings, marketEnabled: boolean): EconomySettings => ({
  ...settings,
  marketEnabled,
  ...(!marketEnabled && NO_CODES),
})
