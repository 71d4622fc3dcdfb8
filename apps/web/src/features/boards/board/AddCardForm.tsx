import { Button, IconButton, Input, isComposing } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type KeyboardEvent, memo, useState } from 'react'
import { BOARD_LIMITS } from '../../../core/domain/boards'
import type { Snowflake } from '../../../core/records'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { boardsApi } from '../api'
import { putCard } from '../cachedCards'
import { useQuickAdd } from './useQuickAdd'

interface AddCardFormProps {
  boardId: Snowflake
  listId: Snowflake
  /** For a card that is to be opened at once. */
  onCreated: (cardId: Snowflake) => void
}

/** Adds cards to a column, one after the other. */
export const AddCardForm = memo(function AddCardForm({ boardId, listId, onCreated }: AddCardFormProps) {
  const { t } = useI18nNamespace('boards')
  const queryClient = useQueryClient()
  const [isOpen, setIsOpen] = useState(false)
  const { text, setText, isSending, add } = useQuickAdd('createCardFailed')

  const submit = (opens: boolean) =>
    void add(async (title) => {
      const card = await boardsApi.createCard(boardId, listId, title)
      putCard(queryClient, card)
      if (opens) onCreated(card.id)
    })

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

  if (!isOpen) {
    return (
      <Button size="sm" variant="ghost" icon="plus" className="board-add" onClick={() => setIsOpen(true)}>
        {t('addCard')}
      </Button>
    )
  }
  return (
    <div className="board-add-form">
      <Input
        autoFocus
        aria-label={t('cardTitle')}
        placeholder={t('cardTitlePlaceholder')}
        maxLength={BOARD_LIMITS.cardTitleLength}
        // Not disabled: the focus stays for the next card.
        readOnly={isSending}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={onKeyDown}
      />
      <Button size="sm" loading={isSending} disabled={!text.trim()} onClick={() => submit(false)}>
        {t('addCardAction')}
      </Button>
      <IconButton size="sm" icon="close" label={t('cancel')} onClick={() => setIsOpen(false)} />
    </div>
  )
})
