/** Changes of a salon's settings, from everywhere in the application. */

import type { Salon, SalonView } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { onAccountChange } from '../../core/account/accountReset'
import { cinemaApi, type SalonPatch } from './api'
import { salonOf, useSalonStore } from './salonStore'

const shownSalon = (salonId: Snowflake): Salon | null => {
  const { salon } = useSalonStore.getState()
  return salon?.id === salonId ? salon : null
}

/** The salon after the last change, for changes that still wait when its page has been left. */
let answered: Salon | null = null
let last: Promise<unknown> = Promise.resolve()
onAccountChange(() => {
  answered = null
})

/**
 * Changes settings after all earlier changes. A setting that is sent as a whole is computed from the newest record, so
 * two quick changes both take effect. Rejects when the server refuses.
 */
export function changeSalon(salon: Salon, change: SalonPatch | ((newest: Salon) => SalonPatch)): Promise<void> {
  const turn = last.then(async () => {
    const shown = shownSalon(salon.id)
    const newest = shown ?? (answered?.id === salon.id ? answered : salon)
    const view = await cinemaApi.patch(salon.id, typeof change === 'function' ? change(newest) : change)
    answered = salonOf(view)
    // If an event came meanwhile, it is newer than the answer, or the event of this change still follows.
    if (shown && shownSalon(salon.id) === shown) useSalonStore.getState().applySalon(answered)
  })
  last = turn.catch(() => {})
  return turn
}

/** Stores an answer with the complete salon, unless the page shows another one by now. */
export function takeSalonView(view: SalonView): void {
  if (!shownSalon(view.id)) return
  const { applyState, applyMembers, applySalon } = useSalonStore.getState()
  applyState(view.playback)
  applyMembers({ salonId: view.id, upsert: view.members, memberCount: view.memberCount })
  applySalon(salonOf(view))
}
