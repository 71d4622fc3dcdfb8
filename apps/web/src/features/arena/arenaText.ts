import type { ArenaGame, ArenaMode } from '@kelva/contract/arena'
import { MINUTE_MS } from '@kelva/contract/durations'
import type { IsoTime, LocaleCode, Snowflake } from '@kelva/contract/records'
import { useMemo } from 'react'
import { localeTag } from '../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../core/texts/i18n'

/** The words of the arena, for the reader's language. */
export function useArenaText() {
  const { t } = useI18nNamespace('arena')
  const lang = useLanguage()
  return useMemo(
    () => ({ t, lang, mode: (code: ArenaMode) => t(`modes.${code}`), rankName, roleName, ...timeTexts(lang) }),
    [t, lang],
  )
}

/** An unknown rank is shown by its number; null has no name. */
function rankName(game: Pick<ArenaGame, 'ranks'> | undefined, rankIndex: number | null): string | null {
  if (rankIndex === null) return null
  return game?.ranks.find((rank) => rank.rankIndex === rankIndex)?.name ?? String(rankIndex)
}

function roleName(game: Pick<ArenaGame, 'roles'> | undefined, roleId: Snowflake | null): string {
  return game?.roles.find(({ id }) => id === roleId)?.name ?? ''
}

/** Rougher than the application's other relative times: an hour and a half is still told in minutes. */
export function timeTexts(lang: LocaleCode) {
  const format = new Intl.RelativeTimeFormat(localeTag(lang), { numeric: 'auto' })
  // An invalid date counts as now.
  const minutesBetween = (from: number, to: number) => Math.max(0, Math.round((to - from) / MINUTE_MS)) || 0
  return {
    inTime(instant: IsoTime, now: number = Date.now()): string {
      const minutes = minutesBetween(now, Date.parse(instant))
      return minutes > 90 ? format.format(Math.round(minutes / 60), 'hour') : format.format(minutes, 'minute')
    },
    ago(instant: IsoTime, now: number = Date.now()): string {
      const minutes = minutesBetween(Date.parse(instant), now)
      if (minutes < 90) return format.format(-minutes, 'minute')
      const hours = Math.round(minutes / 60)
      return hours < 36 ? format.format(-hours, 'hour') : format.format(-Math.round(hours / 24), 'day')
    },
  }
}
