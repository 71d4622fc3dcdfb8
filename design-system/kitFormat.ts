import { createElement, Fragment, type ReactNode } from 'react'
import type { UiLocale, UiText } from './locale'

/** Times, sizes and templates of the kit's components. Times follow the user's choice of a 12- or 24-hour clock. */

export type HourCycle = 'h12' | 'h23'

const SIZE_UNITS = ['B', 'KB', 'MB', 'GB', 'TB']

let hourCycle: HourCycle | undefined
const dateFormats = new Map<string, Intl.DateTimeFormat>()
const sizeFormats = new Map<string, Intl.NumberFormat>()

const drawers = new Set<() => void>()

export function setHourCycle(cycle: HourCycle): void {
  if (cycle === hourCycle) return
  hourCycle = cycle
  for (const drawAgain of drawers) drawAgain()
}

export const currentHourCycle = () => hourCycle

export function subscribeHourCycle(drawAgain: () => void): () => void {
  drawers.add(drawAgain)
  return () => void drawers.delete(drawAgain)
}

/** A date in any form; its clock, if it has one, is the one that the user chose. Empty for a date that is none. */
export function formatDate(date: Date, locale: UiLocale, wanted: Intl.DateTimeFormatOptions): string {
  if (Number.isNaN(date.getTime())) return ''
  const options = hourCycle && (wanted.hour || wanted.timeStyle) ? { ...wanted, hourCycle } : wanted
  const key = locale + JSON.stringify(options)
  let format = dateFormats.get(key)
  if (!format) {
    format = new Intl.DateTimeFormat(locale, options)
    dateFormats.set(key, format)
  }
  return format.format(date)
}

export const isSameDay = (a: Date, b: Date) =>
  a.getFullYear() === b.getFullYear() && a.getMonth() === b.getMonth() && a.getDate() === b.getDate()

// A calendar day, not 24 hours: days on which the clocks change are shorter or longer.
const dayBefore = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate() - 1)

/** "07:30" on a 24-hour clock in every language, "7:30 AM" on the other. */
export const formatTimeOfDay = (date: Date, locale: UiLocale): string =>
  formatDate(date, locale, { hour: hourCycle === 'h23' ? '2-digit' : 'numeric', minute: '2-digit' })

export function formatCalendarTime(date: Date, locale: UiLocale, text: UiText, now = new Date()): string {
  if (isSameDay(date, now)) return text('chat.time.today', { time: formatTimeOfDay(date, locale) })
  if (isSameDay(date, dayBefore(now))) return text('chat.time.yesterday', { time: formatTimeOfDay(date, locale) })
  return formatDate(date, locale, { dateStyle: 'short', timeStyle: 'short' })
}

export const formatLongDateTime = (date: Date, locale: UiLocale): string =>
  formatDate(date, locale, { dateStyle: 'long', timeStyle: 'short' })

export function formatDayLabel(date: Date, locale: UiLocale, text: UiText, now = new Date()): string {
  if (isSameDay(date, now)) return text('chat.day.today')
  if (isSameDay(date, dayBefore(now))) return text('chat.day.yesterday')
  return formatDate(date, locale, { day: 'numeric', month: 'long', year: 'numeric' })
}

/** A size in the largest fitting unit; the empty text for what is no size. */
export function formatBytes(bytes: number, locale: UiLocale): string {
  if (!Number.isFinite(bytes) || bytes < 0) return ''
  let value = bytes
  let unit = 0
  while (value >= 1024 && unit < SIZE_UNITS.length - 1) {
    value /= 1024
    unit++
  }
  const maximumFractionDigits = unit === 0 || value >= 10 ? 0 : 1
  const key = locale + maximumFractionDigits
  let format = sizeFormats.get(key)
  if (!format) {
    format = new Intl.NumberFormat(locale, { maximumFractionDigits })
    sizeFormats.set(key, format)
  }
  return `${format.format(value)} ${SIZE_UNITS[unit]}`
}

/** A length of time as a player shows it: 0:59, 12:05, 1:00:00. */
export function formatDuration(seconds: number): string {
  const whole = Number.isFinite(seconds) && seconds > 0 ? Math.floor(seconds) : 0
  const two = (value: number) => String(value).padStart(2, '0')
  const hours = Math.floor(whole / 3600)
  const minutes = Math.floor((whole % 3600) / 60)
  return hours > 0 ? `${hours}:${two(minutes)}:${two(whole % 60)}` : `${minutes}:${two(whole % 60)}`
}

/** Puts nodes in the place of a text's `{name}` placeholders; one without a node stays as written. */
export function renderTemplate(template: string, nodes: Readonly<Record<string, ReactNode>>): ReactNode[] {
  return template
    .split(/(\{\w+\})/)
    .filter(Boolean)
    .map((piece, index) => {
      const name = /^\{(\w+)\}$/.exec(piece)?.[1]
      if (name === undefined || !Object.hasOwn(nodes, name)) return piece
      return createElement(Fragment, { key: index }, nodes[name])
    })
}
