/** The cosmetics that people can wear on their profile, with the variants of each. */
export const COSMETIC_VARIANTS = {
  NAME_COLOR: ['violet', 'blue', 'cyan', 'mint', 'amber', 'coral', 'rose'],
  FRAME: ['aurora', 'ember', 'lagoon', 'dusk'],
  PROFILE_EFFECT: ['sparkle', 'aurora'],
} as const

/** Badges are cosmetics too, but have no variants. */
export const hasCosmeticVariants = (type: string): type is keyof typeof COSMETIC_VARIANTS =>
  Object.hasOwn(COSMETIC_VARIANTS, type)

export function isCosmeticVariant(type: string, variant: string | null | undefined): boolean {
  return hasCosmeticVariants(type) && (COSMETIC_VARIANTS[type] as readonly unknown[]).includes(variant)
}

/** What somebody wears. */
export interface EquippedCosmetics {
  nameColor?: { variant: string } | null
  frame?: { variant: string } | null
  effect?: { variant: string } | null
  badge?: { sku: string; icon: string; name: { tr: string; en: string } } | null
}
