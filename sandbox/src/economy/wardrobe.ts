/** What somebody wears of the things they own; one of each kind. */
import type { EquippedCosmetics } from '@kelva/contract/cosmetics'
import type { Snowflake } from '@kelva/contract/records'
import { conflict, unknown } from '../refusals'
import type { Account, World } from '../state'
import type { ShopItem } from './state'

/**
 * Puts an owned cosmetic on or takes it off, then rebuilds the account's public look from the
 * purse. `worn` is keyed by cosmetic type, so a second frame replaces the first. Both directions
 * require an item with a cosmetic type that the account owns, or the call throws before changing
 * anything.
 */
export function wear(world: World, account: Account, itemId: Snowflake, isWorn: boolean) {
  const { owned, worn } = world.economy.purseOf(account.user.id)
  const item = world.economy.items.get(itemId)
  if (!item?.cosmeticType) throw unknown('PRODUCT')
  if (!owned.has(itemId)) throw conflict('Bu ürün sende yok.', 'NOT_OWNED')
  if (isWorn) worn.set(item.cosmeticType, itemId)
  else if (worn.get(item.cosmeticType) === itemId) worn.delete(item.cosmeticType)
  // Rebuilt from all worn items; an id without an item in the shop is dropped.
  account.cosmetics = looksOf([...worn.values()].flatMap((id) => world.economy.items.get(id) ?? []))
}

/** As profiles show it. */
function looksOf(items: readonly ShopItem[]): EquippedCosmetics | null {
  if (!items.length) return null
  const look = (type: ShopItem['cosmeticType']) => {
    // Without a variant the slot stays null, even if something is worn.
    const variant = items.find(({ cosmeticType }) => cosmeticType === type)?.variant
    return variant ? { variant } : null
  }
  const badge = items.find(({ cosmeticType }) => cosmeticType === 'BADGE')
  return {
    nameColor: look('NAME_COLOR'),
    frame: look('FRAME'),
    effect: look('PROFILE_EFFECT'),
    badge: badge
      ? { sku: badge.sku, icon: badge.icon ?? 'gift', name: { tr: badge.name.tr, en: badge.name.en ?? badge.name.tr } }
      : null,
  }
}
