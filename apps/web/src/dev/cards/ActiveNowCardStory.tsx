/*
 * Draws one card for each sample friend in a three-column layout, keyed by the person's id, with
 * an action that does nothing.
 */
import { ActiveNowCard } from '@kelva/ui'
import { Columns } from '../Columns'
import { doNothing } from '../sample/doNothing'
import { ACTIVE_FRIENDS } from '../sample/home'

export function ActiveNowCardStory() {
  return (
    <Columns count={3} least={260}>
      {ACTIVE_FRIENDS.map((friend) => (
        <ActiveNowCard key={friend.person.id} {...friend} onAction={doNothing} />
      ))}
    </Columns>
  )
}
