/*
 * Shows the first people of a list as avatars and sums up the rest in a counter such as +2. The
 * counter is exposed as an image with a translated label, so that it is announced as a phrase
 * instead of a bare sign and number.
 */
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import './AvatarStack.css'

export interface AvatarStackProps {
  people: readonly PersonView[]
  size?: number
  max?: number
  className?: string
}

/** Overlapping avatars, then the number of people left over. */
export function AvatarStack({ people, size = 24, max = 4, className }: AvatarStackProps) {
  const text = useUiText()
  // A negative end would make `slice` count from the back: six people with a `max` of -1 would
  // show five instead of none.
  const shown = people.slice(0, Math.max(0, max))
  // Taken from what is really shown, so a list shorter than `max` leaves 0 and no counter.
  const left = people.length - shown.length
  return (
    <span className={joinClassNames('qv-stack', className)}>
      {shown.map((person) => (
        <Avatar key={person.id} person={person} size={size} />
      ))}
      {left > 0 && (
        <span
          className="qv-stack-more"
          role="img"
          aria-label={text('identity.stack.more', { count: left })}
          style={{ minWidth: size, height: size, lineHeight: `${size}px` }}
        >
          {`+${left}`}
        </span>
      )}
    </span>
  )
}
