import { BOARD_LIMITS, type BoardCard } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Button, IconButton, Input, isComposing } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type KeyboardEvent, memo, useState } from 'react'
import { stillHere } from '../../../core/routes/stillHere'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useUnsentText } from '../../../shell/parts/useUnsentText'
import { boardsApi } from '../api'
import { putCard } from '../cachedCards'
import { UnsentLines } from '../UnsentLines'
import { sendLine } from '../unsentLines'
import { useQuickAdd } from './useQuickAdd'

interface AddCardFormProps {
  boardId: Snowflake
  listId: Snowflake
  /** For a card that is to be opened at once. */
  onCreated: (cardId: Snowflake) => void
  /** For every card that is added, before it shows. */
  onAdded: (cardId: Snowflake) => void
  /** Whether the board's filter lets a card through. */
  isShown: (card: BoardCard) => boolean
}

/** Adds cards to a column, one after the other. */
export const AddCardForm = memo(function AddCardForm({
  boardId,
  listId,
  onCreated,
  onAdded,
  isShown,
}: AddCardFormProps) {
  const { t } = useI18nNamespace('boards')
  const queryClient = useQueryClient()
  const [isOpen, setIsOpen] = useState(false)
  const place = `card ${listId}`
  const [text, setText] = useUnsentText(place)
  const { add } = useQuickAdd(boardId, 'createCardFailed')

  function submit(opens: boolean) {
    const line = text.trim()
    if (!line) return
    const isHere = stillHere()
    setText('')
    sendLine(place, line, (title) =>
      add({
        create: () => boardsApi.createCard(boardId, listId, title),
        listIn: ({ cards }) => cards,
        asked: { title, listId },
        done: (card) => {
          onAdded(card.id)
          putCard(queryClient, card)
          if (opens && isHere()) onCreated(card.id)
          else if (!isShown(card)) return t('cardHidden')
        },
      }),
    )
  }

  function onKeyDown(event: KeyboardEvent) {
    if (isComposing(event.nativeEvent)) return
    if (event.key === 'Enter') {
      event.preventDefault()
      submit(event.ctrlKey || event.metaKey)
    } else if (event.key === 'Escape') {
      event.stopPropagation()
      setIsOpen(false)
    }
  }

  return (
    <div>
      <UnsentLines
        place={place}
        text={text}
        setText={(next) => {
          setText(next)
          setIsOpen(true)
        }}
      />
      {isOpen ? (
        <div className="board-add-form">
          <Input
            autoFocus
            aria-label={t('cardTitle')}
            placeholder={t('cardTitlePlaceholder')}
            maxLength={BOARD_LIMITS.cardTitleLength}
            value={text}
            onChange={(event) => setText(event.target.value)}
            onKeyDown={onKeyDown}
          />
          <Button size="sm" disabled={!text.trim()} onClick={() => submit(false)}>
            {t('addCardAction')}
          </Button>
          <IconButton size="sm" icon="close" label={t('cancel')} onClick={() => setIsOpen(false)} />
        </div>
      ) : (
        <Button size="sm" variant="ghost" icon="plus" className="board-add" onClick={() => setIsOpen(true)}>
          {t('addCard')}
        </Button>
      )}
    </div>
  )
})
