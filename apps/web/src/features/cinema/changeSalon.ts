/** Changes of a salon's settings, whoever asks for them. */

import type { Salon, SalonView } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { onAccountChange } from '../../core/account/accountReset'
import { cinemaApi, type SalonPatch } from './api'
import { salonOf, useSalonStore } from './salonStore'

const shownSalon = (salonId: Snowflake): Salon | null => {
  const { salon } = useSalonStore.getState()
  return salon?.id === salonId ? salon : null
}

/** The salon as the last change left it, for changes that are still to come when its page has been left. */
let answered: Salon | null = null
let last: Promise<unknown> = Promise.resolve()
onAccountChange(() => {
  answered = null
})

/**
 * Changes settings after all earlier changes. Whatever is sent whole is worked out from the newest record, so that two
 * quick changes both count. Rejects when the server refuses.
 */
export function changeSalon(salon: Salon, change: SalonPatch | ((newest: Salon) => SalonPatch)): Promise<void> {
  const turn = last.then(async () => {
    const shown = shownSalon(salon.id)
    const newest = shown ?? (answered?.id === salon.id ? answered : salon)
    const view = await cinemaApi.patch(salon.id, typeof change === 'function' ? change(newest) : change)
    answered = salonOf(view)
    // An event that came meanwhile is newer than the answer, or the one of this change follows it.
    if (shown && shownSalon(salon.id) === shown) useSalonStore.getState().applySalon(answered)
  })
  last = turn.catch(() => {})
  return turn
}

/** Takes an answer that tells all of a salon, unless the page shows another one by now. */
export function takeSalonView(view: SalonView): void {
  if (!shownSalon(view.id)) return
  const { applyState, applyMembers, applySalon } = useSalonStore.getState()
  applyState(view.playback)
  applyMembers({ salonId: view.id, upsert: view.members, memberCount: view.memberCount })
  applySalon(salonOf(view))
}
