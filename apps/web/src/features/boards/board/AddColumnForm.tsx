import { BOARD_LIMITS, type BoardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Button, IconButton, Input, isComposing } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type KeyboardEvent, useState } from 'react'
import { updateCachedData } from '../../../core/server/cachedData'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { boardKeys, boardsApi } from '../api'
import { useQuickAdd } from './useQuickAdd'

/** Adds a column behind the last one. */
export function AddColumnForm({ boardId }: { boardId: Snowflake }) {
  const { t } = useI18nNamespace('boards')
  const queryClient = useQueryClient()
  const [isOpen, setIsOpen] = useState(false)
  const [text, setText] = useState('')
  const { isSending, add } = useQuickAdd(boardId, 'createListFailed')

  function submit() {
    const name = text.trim()
    if (!name) return
    void add({
      create: () => boardsApi.createList(boardId, name),
      listIn: ({ lists }) => lists,
      asked: { name },
      done: (list) => {
        updateCachedData<BoardDetail>(queryClient, { queryKey: boardKeys.board(boardId) }, (detail) => {
          // The board may have been read again since.
          const isThere = detail.lists.some(({ id }) => id === list.id)
          return isThere ? detail : { ...detail, lists: [...detail.lists, list] }
        })
        setText('')
        setIsOpen(false)
      },
    })
  }

  function onKeyDown(event: KeyboardEvent) {
    if (isComposing(event.nativeEvent)) return
    if (event.key === 'Enter') {
      event.preventDefault()
      submit()
    } else if (event.key === 'Escape') {
      event.stopPropagation()
      setIsOpen(false)
    }
  }

  return (
    <div className="board-column is-new">
      {isOpen ? (
        <div className="board-add-form">
          <Input
            autoFocus
            aria-label={t('listName')}
            placeholder={t('listNamePlaceholder')}
            maxLength={BOARD_LIMITS.listNameLength}
            readOnly={isSending}
            value={text}
            onChange={(event) => setText(event.target.value)}
            onKeyDown={onKeyDown}
          />
          <Button size="sm" loading={isSending} disabled={!text.trim()} onClick={submit}>
            {t('addListAction')}
          </Button>
          <IconButton size="sm" icon="close" label={t('cancel')} onClick={() => setIsOpen(false)} />
        </div>
      ) : (
        <Button variant="ghost" icon="plus" className="board-add" onClick={() => setIsOpen(true)}>
          {t('addList')}
        </Button>
      )}
    </div>
  )
}
