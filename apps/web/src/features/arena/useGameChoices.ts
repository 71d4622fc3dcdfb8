import type { ArenaCatalog, ArenaGame } from '@kelva/contract/arena'
import { textIn } from '@kelva/contract/localizedText'
import { useArenaText } from './arenaText'

/** The options of a game's players, for segmented controls. */
export function useGameChoices({ regions }: Pick<ArenaCatalog, 'regions'>, game: ArenaGame | undefined) {
  const { t, lang, mode } = useArenaText()
  const sizes = [...(game?.teamSizes ?? [])].sort((a, b) => a - b)

  function sizeName(size: number): string {
    if (size === 2) return t('settings.sizeDuo')
    if (size === 3) return t('settings.sizeTrio')
    return size === sizes.at(-1) ? t('settings.sizeFull') : t('settings.sizeN', { count: size })
  }

  return {
    modes: (game?.modes ?? []).map(({ code }) => ({ value: code, label: mode(code) })),
    /** The smallest first. */
    sizes: sizes.map((size) => ({ value: String(size), label: sizeName(size) })),
    regions: (game?.regions ?? []).map((code) => ({
      value: code,
      label: textIn(regions.find((region) => region.code === code)?.label, lang) || code,
    })),
  }
}
