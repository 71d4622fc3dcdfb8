import type { LocaleCode } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import { localeTag } from '../texts/format'
import type { VoiceSession } from './session'

interface ConnectionState {
  status: VoiceSession['status']
  reasons: VoiceSession['qualityReasons']
  link: Pick<NonNullable<VoiceSession['link']>, 'rttMs' | 'lossPct' | 'jitterMs'> | null
  locale: LocaleCode
}

const SEPARATOR = ' · '

/** What the connection is like in a sentence, and its measured values. `t` reads the `voice` texts. */
export function connectionView(
  t: TFunction,
  { status, reasons, link, locale }: ConnectionState,
): { summary: string; stats: string } {
  if (status !== 'connected') {
    const state = status === 'reconnecting' || status === 'failed' ? status : 'connecting'
    return { summary: t(`conn.detail.${state}`), stats: '' }
  }
  const summary = reasons.map((reason) => t(`conn.detail.${reason}`)).join(SEPARATOR) || t('conn.detail.good')
  const { rttMs = null, lossPct = null, jitterMs = null } = link ?? {}
  const stats = [
    rttMs !== null && t('conn.stat.ping', { ms: rttMs }),
    lossPct !== null && t('conn.stat.loss', { pct: formatLoss(lossPct, locale) }),
    jitterMs !== null && t('conn.stat.jitter', { ms: jitterMs }),
  ]
  return { summary, stats: stats.filter(Boolean).join(SEPARATOR) }
}

const formatLoss = (percent: number, locale: LocaleCode) =>
  percent.toLocaleString(localeTag(locale), { maximumFractionDigits: percent < 10 ? 1 : 0 })
