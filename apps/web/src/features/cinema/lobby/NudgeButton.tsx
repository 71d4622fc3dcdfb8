/*
 * Sends a reminder to those the salon waits for, one after another, and remembers for each person
 * when the next reminder is possible. The times are kept in a map outside React, so closing and
 * opening the lobby does not reset them. As a change to the map draws nothing by itself, the
 * button asks for a redraw at the moment when the first person becomes free. When nobody can be
 * reminded, it gives way to an unavailable button with the reason.
 */
import { CINEMA_LIMITS, type SalonMember } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { Button, useToast } from '@kelva/ui'
import { onAccountChange } from '../../../core/account/accountReset'
import { useRedrawAt } from '../../../core/hooks/runAt'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { ApiError } from '../../../core/server/api'
import { accusativeSuffix } from '../../../core/texts/caseEndings'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import { UnavailableButton } from '../UnavailableButton'

/** Renders the button after it has become free, not a moment before. */
const MARGIN_MS = 50

/** Until when each person cannot be nudged again; it outlives the lobby. */
const nudgeCooldowns = new Map<Snowflake, number>()
// The times belong to the account that sent the reminders, so another account starts with none.
onAccountChange(() => nudgeCooldowns.clear())

interface NudgeButtonProps {
  salonId: Snowflake
  /** The people whom the salon waits for, except this one. */
  waiting: SalonMember[]
  hasRemote: boolean
}

/** Reminds those who are not ready. */
export function NudgeButton({ salonId, waiting, hasRemote }: NudgeButtonProps) {
  const { t } = useI18nNamespace('cinema')
  const { toast } = useToast()
  const isShown = useIsShown()
  const { isBusy, run } = useAction(t('lobby.nudgeFailed'))
  const freeAt = ({ user }: SalonMember) => nudgeCooldowns.get(user.id) ?? 0
  const eligible = waiting.filter((member) => freeAt(member) <= Date.now())
  // Needed only when all are still waiting out their time. With people free at 60,000 and 61,000,
  // the redraw comes at 60,050. The check for an empty list matters because Math.min of nothing is
  // Infinity.
  useRedrawAt(waiting.length > 0 && eligible.length === 0 ? Math.min(...waiting.map(freeAt)) + MARGIN_MS : null)

  async function nudge() {
    const names: string[] = []
    let failure: unknown
    for (const { user } of eligible) {
      // The film has started, or this person has left.
      if (!isShown()) break
      try {
        await cinemaApi.nudge(salonId, user.id)
        names.push(user.displayName)
      } catch (error) {
        // Somebody else has nudged them just before.
        const isEnough = error instanceof ApiError && error.code === 'RATE_LIMITED'
        // Any other error is kept, not thrown, so that the remaining people still get their
        // reminder. A later error replaces an earlier one.
        if (!isEnough) failure = error
      }
      // Also reached after an error, so somebody who was rate limited is not tried again at once.
      nudgeCooldowns.set(user.id, Date.now() + CINEMA_LIMITS.nudgeEveryMs)
    }
    if (names.length > 0) {
      const title = t('lobby.nudged', { count: names.length, names: names.join(', ') })
      toast({ id: 'cinema-nudge', tone: 'success', icon: 'bell', title })
    }
    // Thrown after the toast, so a partial success is announced as well as the failure.
    if (failure) throw failure
  }

  const [first] = waiting
  // Counts all who are waited for, including those who cannot be reminded yet.
  const label = !first
    ? t('lobby.nudgeNobody')
    : waiting.length === 1
      ? t('lobby.nudge', { name: first.user.displayName, sfx: accusativeSuffix(first.user.displayName) })
      : t('lobby.nudgeAll', { count: waiting.length })
  // The order decides which reason is shown when several apply. During a run the last person may
  // already be marked, and the isBusy check then keeps the loading button in place.
  const reason = !first
    ? t('lobby.nudgeNoOne')
    : !hasRemote
      ? t('lobby.nudgeNoRemote')
      : eligible.length === 0 && !isBusy && t('lobby.nudgeWait')

  if (reason) {
    return (
      <UnavailableButton variant="ghost" icon="bell" reason={reason}>
        {label}
      </UnavailableButton>
    )
  }
  return (
    <Button variant="ghost" icon="bell" loading={isBusy} onClick={() => void run(nudge)}>
      {label}
    </Button>
  )
}
