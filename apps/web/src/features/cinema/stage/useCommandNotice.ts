/*
 * Turns new playback states into short texts about who did what. The hook follows the state in the
 * salon store and compares it with the last one it saw. The first state, repeated ones and the
 * person's own commands give no text; the others go through `describeCommand`. A resulting notice
 * stays in local state until its time is over, a newer one replaces it or it is dismissed.
 */
import { CINEMA_LIMITS, type Playback } from '@kelva/contract/cinema'
import type { IconName } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { useCallback, useEffect, useRef, useState } from 'react'
import { type TimeCase, timeCaseSuffix } from '../../../core/texts/caseEndings'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useSalonStore } from '../salonStore'

const COMMAND_NOTICE_MS = 4500

export interface CommandNotice {
  /** The state of the film after the command. */
  seq: number
  icon: IconName
  title: string
  sub: string
}

/** What a command did, as the others read it; null for a state without a command. */
export function describeCommand(
  t: TFunction,
  { seq, command, positionMs, refServerTs }: Playback,
  actor: string | undefined,
  memberCount: number,
  before: Playback | null = null,
): CommandNotice | null {
  const name = actor ?? t('notice.someone')
  // Two members or fewer read "both of you", three or more "all".
  const together = t(memberCount <= 2 ? 'notice.bothTogether' : 'notice.allTogether')
  // Time and suffix come from the same position, and the sentence decides the case: 725,000 ms in
  // 'abl' give 0:12:05'ten, 60,000 ms in 'dat' give 0:01:00'e.
  const place = (timeCase: TimeCase) => ({
    time: formatPlaybackTime(positionMs),
    sfx: timeCaseSuffix(positionMs, timeCase),
  })
  // The film goes on without a member who takes too long.
  const waitedInVain = before?.waitUntil != null && refServerTs - CINEMA_LIMITS.playLeadMs >= before.waitUntil
  switch (command) {
    case 'play':
      return {
        seq,
        icon: 'play',
        title: t('notice.play', { name }),
        sub: t('notice.playSub', { ...place('abl'), together }),
      }
    case 'pause':
      return { seq, icon: 'pause', title: t('notice.pause', { name }), sub: t('notice.pauseSub', place('loc')) }
    case 'seek':
      return { seq, icon: 'refresh', title: t('notice.seek', { name, ...place('dat') }), sub: together }
    case 'start':
      return { seq, icon: 'film', title: t('notice.start', { name }), sub: together }
    // The lead is taken off the start to get the moment of the command. With a lead of 300 ms and
    // a wait until 20,000, a start at 20,300 means that the wait ran out, while one at 5,300 means
    // that all were ready.
    case 'resume':
      return { seq, icon: 'refresh', title: t(`notice.${waitedInVain ? 'resumeWithout' : 'resume'}`), sub: together }
    default:
      return null
  }
}

/** Returns for a few seconds what somebody else has just done to the film. */
export function useCommandNotice(): [CommandNotice | null, dismiss: () => void] {
  const { t } = useI18nNamespace('cinema')
  const playback = useSalonStore((state) => state.playback)
  const [notice, setNotice] = useState<CommandNotice | null>(null)
  const last = useRef<Playback | null>(null)

  useEffect(() => {
    if (!playback) return
    const before = last.current
    // This also stops the effect when it runs again only because `t` has changed.
    if (before && playback.seq <= before.seq) return
    // Stored before the checks below, so that one's own commands also become the `before` of the
    // next state.
    last.current = playback
    // Read once instead of subscribed to: members who come or go must not run this effect again.
    const { me, members, memberCount } = useSalonStore.getState()
    // A state without an actor is nobody's own command, so it passes.
    if (before === null || (playback.actorId !== null && playback.actorId === me.id)) return
    const actor = members.find(({ user }) => user.id === playback.actorId)
    const next = describeCommand(t, playback, actor?.user.displayName, memberCount, before)
    // A state without a command leaves the earlier notice in place.
    if (next) setNotice(next)
  }, [playback, t])

  // A stable function, since a new one on each render would restart the timer below.
  const dismiss = useCallback(() => setNotice(null), [])
  // Each new notice clears the timer of the one before and so gets its full time.
  useEffect(() => {
    if (!notice) return
    const timer = setTimeout(dismiss, COMMAND_NOTICE_MS)
    return () => clearTimeout(timer)
  }, [notice, dismiss])
  return [notice, dismiss]
}
