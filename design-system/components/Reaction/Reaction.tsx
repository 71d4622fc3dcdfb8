/*
 * Renders reaction chips and words the tooltip that says who reacted. `ReactionBar` turns each
 * item into a `Reaction` and binds its key to the toggle callback; `reactionWhoText` picks the
 * sentence, into which `renderTemplate` then puts the emoji. Nothing here stores a reaction:
 * `count` and `mine` change only when the caller passes new values.
 */
import type { ReactNode } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { renderTemplate } from '../../kitFormat'
import { type UiText, useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'
import { Tooltip } from '../Tooltip/Tooltip'
import './Reaction.css'

export interface ReactionProps {
  /** The character, or an element that shows it. */
  emoji?: ReactNode
  count?: number
  /** The viewer has reacted so. */
  mine?: boolean
  isNew?: boolean
  /** Shows the chip that adds a reaction instead. */
  add?: boolean
  /** Names of some of those who reacted. */
  users?: readonly string[]
  /**
   * Stands for the emoji in the accessible name, as the visible one is hidden there. Needed when
   * `emoji` is an element, since only a string can serve as its own label.
   */
  label?: string
  onToggle?: () => void
  /** Receives the chip, so that a picker can open beside it. */
  onAdd?: (chip: HTMLElement) => void
}

export function Reaction({
  emoji,
  count = 0,
  mine = false,
  isNew = false,
  add = false,
  users = [],
  label = typeof emoji === 'string' ? emoji : '',
  onToggle,
  onAdd,
}: ReactionProps) {
  const text = useUiText()
  if (add) {
    const name = text('chat.reaction.add')
    return (
      <button
        type="button"
        className="qv-react qv-react--add"
        aria-label={name}
        title={name}
        onClick={(event) => onAdd?.(event.currentTarget)}
      >
        <Icon name="reaction" size={16} />
      </button>
    )
  }
  // Stays `false` without known names, which disables the tooltip even if `count` is above 0.
  const who = users.length > 0 && renderTemplate(reactionWhoText(text, users, count), { emoji })
  return (
    <Tooltip content={who} disabled={!who}>
      <button
        type="button"
        className={joinClassNames('qv-react', mine && 'is-mine', isNew && 'is-new')}
        aria-pressed={mine}
        aria-label={text('chat.reaction.label', { emoji: label, count })}
        onClick={() => onToggle?.()}
      >
        <span className="qv-react-emoji" aria-hidden="true">
          {emoji}
        </span>
        <span className="qv-react-count" aria-hidden="true">
          {count}
        </span>
      </button>
    </Tooltip>
  )
}

/** Who reacted, as far as names are known; the emoji's placeholder stays for an element. */
export function reactionWhoText(text: UiText, names: readonly string[], count: number): string {
  const [a = '', b = '', c = ''] = names
  // `count` can be lower than the number of names given; the larger one keeps the remainders below
  // from going negative.
  const total = Math.max(count, names.length)
  if (total === 1) return text('chat.reaction.by1', { a })
  // One name with a count of 5 gives `n` = 4.
  if (names.length === 1) return text('chat.reaction.byOneMore', { a, n: total - 1 })
  if (total === 2) return text('chat.reaction.by2', { a, b })
  // A total of 3 with only two names known falls through to the last line, with `n` = 1.
  if (total === 3 && names.length >= 3) return text('chat.reaction.by3', { a, b, c })
  // Names two people and counts the rest: three names and a count of 10 give `n` = 8, so the third
  // name is not used.
  return text('chat.reaction.byMore', { a, b, n: total - 2 })
}

export interface ReactionItem extends Pick<ReactionProps, 'emoji' | 'count' | 'mine' | 'isNew' | 'users' | 'label'> {
  /**
   * Identifies the item in `onToggle` and as the React key, so it must be unique within the bar.
   */
  key: string
}

export interface ReactionBarProps {
  items: readonly ReactionItem[]
  showAdd?: boolean
  onToggle?: (key: string) => void
  onAdd?: (chip: HTMLElement) => void
}

export function ReactionBar({ items, showAdd = false, onToggle, onAdd }: ReactionBarProps) {
  const text = useUiText()
  // `key` is taken out of the item because React doesn't hand it on as a prop. It also serves as
  // the label when the emoji is an element and no label is given.
  return (
    <div className="qv-reacts" role="group" aria-label={text('chat.reaction.group')}>
      {items.map(({ key, ...item }) => (
        <Reaction
          key={key}
          {...item}
          label={item.label ?? (typeof item.emoji === 'string' ? item.emoji : key)}
          onToggle={() => onToggle?.(key)}
        />
      ))}
      {showAdd && <Reaction add onAdd={onAdd} />}
    </div>
  )
}
