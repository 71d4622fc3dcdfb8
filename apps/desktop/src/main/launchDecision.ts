/** Whether this version may start, should update first, or has to. */
import type { UpdateState } from '@kelva/shared/desktopBridge'
import type { Locale } from './strings'

const MEGABYTE = 1_048_576

export interface PublicConfigCheck {
  status: 'ok' | 'error' | 'offline'
  /** The lowest version that the servers still support. */
  minVersion: string | null
}

export interface LaunchInput {
  config: PublicConfigCheck['status']
  /**
   * Null when no minimum is known, and then no update is required.
   */
  minVersion: string | null
  current: string
  update: 'available' | 'none' | 'error' | 'disabled'
  autoInstall: boolean
}

export type LaunchStep = 'start' | 'download' | 'required' | 'offline' | 'update-failed'

/** Negative when the first is the older one. A trial version is older than the release that it leads to. */
export function compareVersions(first: string, second: string): number {
  // Each version becomes three numbers and a release mark: '1.2' gives [1, 2, 0, 1] and
  // '1.0.0-beta.1' gives [1, 0, 0, 0]. The text after the hyphen is not compared, so two trials of
  // one release count as equal.
  const [one, other] = [first, second].map((version) => {
    const [numbers = '', trial] = version.split('-', 2)
    return [...numbers.split('.').map((part) => Number.parseInt(part, 10) || 0), 0, 0].slice(0, 3).concat(trial ? 0 : 1)
  }) as [number[], number[]]
  // The first place that differs decides: 1.0.9 against 1.0.10 gives 9 - 10 = -1.
  const place = one.findIndex((part, index) => part !== other[index])
  return place < 0 ? 0 : one[place]! - other[place]!
}

export const isUpdateRequired = (minVersion: string | null, current: string) =>
  Boolean(minVersion) && compareVersions(current, minVersion!) < 0

export function launchDecision({ config, minVersion, current, update, autoInstall }: LaunchInput): LaunchStep {
  // Must come first: a required update may not be skipped by `autoInstall` being off.
  if (config === 'ok' && isUpdateRequired(minVersion, current)) return update === 'available' ? 'download' : 'required'
  // An update already found is still offered to the next line, even if the config could not be
  // reached.
  if (config === 'offline' && update !== 'available') return 'offline'
  if (update === 'available') return autoInstall ? 'download' : 'start'
  // A failed update check is reported only if the config answered; if both failed, the app starts
  // as it is.
  return update === 'error' && config === 'ok' ? 'update-failed' : 'start'
}

function formatMb(bytes: number, locale: Locale): string {
  // Any locale but 'en' gets Turkish number formatting, with a decimal comma.
  const number = new Intl.NumberFormat(locale === 'en' ? 'en-US' : 'tr-TR', {
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
  })
  return `${number.format(bytes / MEGABYTE)} MB`
}

export function downloadLine(state: Extract<UpdateState, { phase: 'downloading' }>, locale: Locale): string {
  const percent = Math.round(state.percent)
  const english = locale === 'en'
  // The unit is cut here, so that it stands once after the total.
  const transferred = formatMb(state.transferred, locale).replace(' MB', '')
  const total = formatMb(state.total, locale)
  const speed = `${formatMb(state.bytesPerSecond, locale)}/${english ? 's' : 'sn'}`
  return `${english ? `${percent}%` : `%${percent}`} · ${transferred} / ${total} · ${speed}`
}
