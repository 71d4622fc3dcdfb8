/*
 * Draws a row of reaction buttons and a popover with the complete choice. Counts and the user's
 * own reaction come from the salon store, while a click hands the emoji to `sendReaction` and
 * changes no count here. The numbers move when the store receives reactions for this salon.
 */
import { CINEMA_REACTIONS } from '@kelva/contract/cinema'
import { IconButton, joinClassNames, ResponsivePopover } from '@kelva/ui'
import { useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { sendReaction } from '../salonFrames'
import { useSalonStore } from '../salonStore'
import '../panels.css'
import './seats.css'

const TOP_REACTIONS = 3
/**
 * Their count of 0 makes the buttons below leave out the number and use the label without one.
 */
const DEFAULT_REACTIONS: [string, number][] = [
  [CINEMA_REACTIONS[0], 0],
  [CINEMA_REACTIONS[1], 0],
]

/** Reactions that rise over everybody's film. The most used ones are offered. */
export function QuickReactions() {
  const { t } = useI18nNamespace('cinema')
  const salonId = useSalonStore((state) => state.salon?.id)
  const counts = useSalonStore((state) => state.reactionCounts)
  const mine = useSalonStore((state) => state.myReaction)
  const [isOpen, setIsOpen] = useState(false)
  // Stands after the hooks, since React needs the same hooks in each render, with or without a
  // salon.
  if (!salonId) return null
  const counted = Object.entries(counts).filter(([, count]) => count > 0)
  // The sort is stable, so equal counts keep their order in the record: 🔥 2, 👏 5, 😮 1, 😢 2 gives
  // 👏, 🔥, 😢. `toSorted` makes a new array.
  const quick =
    counted.length > 0 ? counted.toSorted(([, a], [, b]) => b - a).slice(0, TOP_REACTIONS) : DEFAULT_REACTIONS
  return (
    <div role="group" aria-label={t('reactions.label')} className="cin-reactions">
      {quick.map(([emoji, count]) => (
        <button
          key={emoji}
          type="button"
          aria-label={count > 0 ? t('reactions.sendCount', { emoji, count }) : t('reactions.send', { emoji })}
          className={joinClassNames('cin-reaction', emoji === mine && 'is-mine')}
          onClick={() => sendReaction(salonId, emoji)}
        >
          {emoji}
          {count > 0 && <span>{count}</span>}
        </button>
      ))}
      <ResponsivePopover
        side="top"
        align="end"
        label={t('reactions.pick')}
        className="cin-popover"
        open={isOpen}
        onOpenChange={setIsOpen}
        trigger={<IconButton round icon="reaction" label={t('reactions.pick')} />}
      >
        <div className="cin-reaction-choice">
          {CINEMA_REACTIONS.map((emoji) => (
            <button
              key={emoji}
              type="button"
              aria-label={t('reactions.send', { emoji })}
              className="cin-reaction"
              onClick={() => {
                sendReaction(salonId, emoji)
                // The popover's state is controlled here, so a choice has to close it explicitly.
                setIsOpen(false)
              }}
            >
              {emoji}
            </button>
          ))}
        </div>
      </ResponsivePopover>
    </div>
  )
}
