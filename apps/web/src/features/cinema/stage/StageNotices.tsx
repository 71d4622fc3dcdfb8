/** The texts in the corners and at the lower edge of the stage. Each renders alone, so that the picture does not. */

import { CINEMA_LIMITS } from '@kelva/contract/cinema'
import { Icon, type IconName, Toast } from '@kelva/ui'
import type { ReactNode } from 'react'
import { clockTimeSuffix } from '../../../core/texts/caseEndings'
import { formatTime } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { useLocalFileStore } from '../files/localFileStore'
import { findCue } from '../files/subtitles'
import { useSalonDuck } from '../playback/ducking'
import type { SalonPlayer } from '../players/useSalonPlayer'
import { useFilmPosition } from '../players/useSalonPlayer'
import { useSalonStore } from '../salonStore'
import { useHasPassed, useSecondsUntil } from '../serverMoments'
import { usePlaybackStatus } from '../usePlaybackStatus'
import { useCommandNotice } from './useCommandNotice'

/**
 * Without `live` the role stays undefined and the text appears silently. 'alert' makes a screen
 * reader interrupt what it is reading, while 'polite' becomes the role `status`, which waits for a
 * pause.
 */
export function Pill({ icon, live, children }: { icon?: IconName; live?: 'polite' | 'alert'; children: ReactNode }) {
  return (
    <p className="cin-pill" role={live && (live === 'alert' ? 'alert' : 'status')}>
      {icon && <Icon name={icon} size={16} />}
      <span>{children}</span>
    </p>
  )
}

/** 3, 2, 1 before the film begins. */
export function Countdown() {
  // The selector returns a number or null, so other changes of the playback state do not render
  // this again. For a playing film the lead is taken off: a command that starts the lead time from
  // now gives the present moment, which leaves nothing to count.
  const startsAt = useSalonStore(({ playback }) => {
    if (playback?.status === 'countdown') return playback.refServerTs
    // Every play command starts a moment later, and that short delay is not counted down.
    return playback?.status === 'playing' ? playback.refServerTs - CINEMA_LIMITS.playLeadMs : null
  })
  const hasStarted = useHasPassed(startsAt)
  // Both hooks run on each render, as React requires; null tells this one that there is nothing to
  // wait for.
  const seconds = useSecondsUntil(hasStarted ? null : startsAt)
  // This covers null as well as 0. A start that is ten seconds away shows nothing until three are
  // left.
  if (!seconds || seconds > 3) return null
  return (
    <div className="cin-countdown" role="status" aria-live="assertive">
      <span key={seconds}>{seconds}</span>
    </div>
  )
}

/** Shows who has just played, paused or sought; otherwise when the next break is. */
export function CommandCorner() {
  const status = usePlaybackStatus()
  const [notice, dismiss] = useCommandNotice()
  // The hooks above have already run, so a notice that arrives in an intermission still uses up
  // its time while it is hidden.
  if (status === 'intermission') return null
  if (!notice) return <PlannedBreak />
  // The key is the number of the state, so a second command gets a new toast even if its texts are
  // the same.
  return (
    <Toast key={notice.seq} tone="info" icon={notice.icon} title={notice.title} sub={notice.sub} onClose={dismiss} />
  )
}

function PlannedBreak() {
  const { t } = useI18nNamespace('cinema')
  const language = useLanguage()
  const plannedAt = useSalonStore((state) => state.salon?.plannedBreakAt ?? null)
  // The default stands in for a missing or null length; a length of 0 would be kept.
  const count = useSalonStore((state) => state.salon?.plannedBreakMin) ?? CINEMA_LIMITS.intermissionDefaultMin
  const isOver = useHasPassed(plannedAt)
  if (plannedAt === null || isOver) return null
  // The suffix is made from this formatted text and not from the timestamp, so that the ending
  // fits the time as it is read.
  const time = formatTime(plannedAt, language)
  return <Pill icon="clock">{t('showing.plannedBreak', { count, time, sfx: clockTimeSuffix(time) })}</Pill>
}

/** Sets the film's volume, and shows when it is lowered because somebody talks. */
export function DuckNotice({ player }: Pick<SalonPlayer, 'player'>) {
  const { t } = useI18nNamespace('cinema')
  // This must run before the early return below: the film's volume is handled even while no notice
  // is visible. Unmounting the component therefore ends more than a text.
  const { talkers, ducked, percent } = useSalonDuck(player)
  // Only the first talker is named and the rest are counted: three talkers give one name and a
  // count of 2.
  const [first, ...others] = talkers
  const speaker = useSalonStore((state) => state.members.find(({ user }) => user.id === first)?.user.displayName)
  // A shared screen has its own volume, which is not lowered.
  if (!player || !ducked || !first) return null
  // A talker who is not in the list of members has no name here.
  const name = speaker ?? t('notice.someone')
  return (
    <Pill icon="speaker" live="polite">
      {others.length > 0
        ? t('duck.many', { name, count: others.length, pct: percent })
        : t('duck.one', { name, pct: percent })}
    </Pill>
  )
}

/** Shows whose player the salon waits for. */
export function BufferingWait() {
  const { t } = useI18nNamespace('cinema')
  const playback = useSalonStore((state) => state.playback)
  const members = useSalonStore((state) => state.members)
  // TypeScript narrows `playback` through this constant, which is why `waitUntil` and `waitingFor`
  // can be read below without another check. It works only while both are `const`.
  const isWaiting = playback?.status === 'paused' && playback.reason === 'buffering'
  const left = useSecondsUntil(isWaiting ? playback.waitUntil : null)
  if (!isWaiting) return null
  // Ids that belong to no listed member drop out. If nobody is left, the text falls back to
  // "someone" with a count of 1, so the count matches the names that are shown and not the length
  // of `waitingFor`.
  const names = members.filter(({ user }) => playback.waitingFor.includes(user.id)).map(({ user }) => user.displayName)
  const text = t('stage.waiting', { count: names.length || 1, names: names.join(', ') || t('notice.someone') })
  return <Pill live="polite">{left === null ? text : `${text} · ${t('stage.waitLeft', { s: left })}`}</Pill>
}

export function Caption({ salonPlayer }: { salonPlayer: SalonPlayer }) {
  const salonId = useSalonStore((state) => state.salon?.id)
  // The file store can still hold the subtitles of another salon, so its cues count only when the
  // ids are equal.
  const cues = useLocalFileStore((state) => (state.salonId === salonId ? state.cues : null))
  // The position of the film is followed in the inner component, so without subtitles nothing here
  // renders as the film moves on.
  return cues && <CaptionText salonPlayer={salonPlayer} cues={cues} />
}

function CaptionText({ salonPlayer, cues }: { salonPlayer: SalonPlayer; cues: Parameters<typeof findCue>[0] }) {
  const offsetMs = useLocalFileStore((state) => state.offsetMs)
  // The offset is handed over with the position, so a change of it picks the cue anew even while
  // the film is paused.
  const cue = findCue(cues, useFilmPosition(salonPlayer), offsetMs)
  return (
    cue && (
      <p className="cin-caption" aria-hidden="true">
        {cue.text}
      </p>
    )
  )
}
