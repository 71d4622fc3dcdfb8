/*
 * Plans one pause of a showing's film, by clock time and length, and saves each choice through the
 * save function it is given. The length and the clear button send a patch at once, while the time
 * is held as local text until blur, Enter or unmount. Commit then turns it into a moment on the
 * server's clock. After that the field shows the salon's stored time again, so a refused save
 * falls back to the old value.
 */
import { CINEMA_LIMITS, type Salon } from '@kelva/contract/cinema'
import { Button, Input, Segmented } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { formatTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { cinemaClock } from '../clock'
import { nextMomentAt } from './plannedBreak'
import type { SaveSalon } from './useSaveSalon'
import '../panels.css'
import './salonSettings.css'

/**
 * Strings, since the value passes through String() and Number(): a stored 10 selects '10', and
 * pressing '15' saves 15.
 */
const LENGTHS = ['5', '10', '15', '20'] as const

/** When the film of a showing pauses for everybody, and for how long. */
export function BreakPlan({ salon, save }: { salon: Salon; save: SaveSalon }) {
  const { t } = useI18nNamespace('cinema')
  // While plannedBreakMin is null the default length is shown but not stored; planning a time
  // stores it along with the moment.
  const { plannedBreakAt, plannedBreakMin } = salon
  return (
    <div className="cin-break-plan">
      <div className="cin-break-fields">
        <BreakTimeField plannedBreakAt={plannedBreakAt} save={save} />
        <Segmented
          label={t('settings.breakMinutes')}
          options={LENGTHS.map((value) => ({ value, label: t('settings.minutes', { count: Number(value) }) }))}
          value={String(plannedBreakMin ?? CINEMA_LIMITS.intermissionDefaultMin) as (typeof LENGTHS)[number]}
          onValueChange={(value) => void save({ plannedBreakMin: Number(value) })}
        />
        {plannedBreakAt !== null && (
          <Button size="sm" variant="ghost" icon="close" onClick={() => void save({ plannedBreakAt: null })}>
            {t('settings.breakClear')}
          </Button>
        )}
      </div>
      <p className="cin-note">{t('settings.breakHelp')}</p>
    </div>
  )
}

/** Keeps the typed text until the field loses the focus; the first digit must not plan a break for everybody. */
function BreakTimeField({ plannedBreakAt, save }: { plannedBreakAt: number | null; save: SaveSalon }) {
  const { t } = useI18nNamespace('cinema')
  const [typed, setTyped] = useState<{ clock: string; isSent: boolean } | null>(null)
  const stored = plannedBreakAt === null ? '' : formatTime(plannedBreakAt)

  async function commit() {
    // Enter followed by blur commits the same text twice; the mark set by the first keeps the
    // second from sending it again.
    if (!typed || typed.isSent) return
    const sent = { clock: typed.clock, isSent: true }
    // Null means nothing to save: the text equals the stored time or is unfinished. At 20:00,
    // "21:45" gives today and "19:59" tomorrow.
    const moment = typed.clock === stored ? null : nextMomentAt(typed.clock, cinemaClock.serverNow())
    if (moment !== null) {
      setTyped(sent)
      await save(({ plannedBreakMin }) => ({
        plannedBreakAt: moment,
        plannedBreakMin: plannedBreakMin ?? CINEMA_LIMITS.intermissionDefaultMin,
      }))
    }
    // Text typed since then stays.
    setTyped((current) => (current === sent || current === typed ? null : current))
  }

  // Closing the dialog removes the field without a blur event, so the time is saved here.
  const latestCommit = useRef(commit)
  // Renewed on each render, because the effect below runs once and its first commit would still
  // see typed as null.
  latestCommit.current = commit
  useEffect(() => () => void latestCommit.current(), [])

  return (
    <Input
      type="time"
      icon="clock"
      label={t('settings.breakAt')}
      value={typed?.clock ?? stored}
      onChange={({ target }) => setTyped({ clock: target.value, isSent: false })}
      onBlur={() => void commit()}
      onKeyDown={({ key }) => {
        if (key === 'Enter') void commit()
      }}
    />
  )
}
