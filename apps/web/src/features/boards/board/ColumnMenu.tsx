import { BOARD_LIMITS, type BoardDetail, type BoardList } from '@kelva/contract/boards'
import { IconButton, Input, Menu } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { memo, useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { boardKeys, boardsApi, type ListChange } from '../api'
import { useTellFailure } from '../card/useCardWrite'

interface ColumnMenuProps {
  list: BoardList
  /** The column's place. */
  index: number
  detail: Pick<BoardDetail, 'board' | 'lists'>
}

/** The managers' actions for a column. */
export const ColumnMenu = memo(function ColumnMenu({ list, index, detail }: ColumnMenuProps) {
  const { t } = useI18nNamespace('boards')
  const [dialog, setDialog] = useState<'rename' | 'wip' | 'delete' | null>(null)
  const { save, remove } = useColumnChanges(detail.board.id, list)
  const close = () => setDialog(null)
  const label = t('list.menu', { name: list.name })
  return (
    <>
      <Menu
        align="end"
        label={label}
        items={[
          { id: 'rename', icon: 'edit', label: t('list.rename'), onSelect: () => setDialog('rename') },
          { id: 'wip', icon: 'filter', label: t('list.wip'), onSelect: () => setDialog('wip') },
          {
            id: 'left',
            icon: 'back',
            label: t('list.left'),
            disabled: index === 0,
            onSelect: () => void save({ index: index - 1 }),
          },
          {
            id: 'right',
            icon: 'forward',
            label: t('list.right'),
            disabled: index === detail.lists.length - 1,
            onSelect: () => void save({ index: index + 1 }),
          },
          '-',
          {
            id: 'delete',
            icon: 'delete',
            label: t('list.delete'),
            danger: true,
            onSelect: () => setDialog('delete'),
          },
        ]}
      >
        <IconButton size="sm" icon="more" label={label} />
      </Menu>
      {dialog === 'rename' && (
        <ColumnField
          title={t('list.rename')}
          label={t('listName')}
          initial={list.name}
          isRequired
          onSave={(name) => void save({ name: name.trim() })}
          onClose={close}
        />
      )}
      {dialog === 'wip' && (
        <ColumnField
          title={t('list.wip')}
          description={t('list.wipHelp')}
          label={t('list.wip')}
          placeholder={t('list.wipNone')}
          initial={list.wipLimit === null ? '' : String(list.wipLimit)}
          isNumber
          onSave={(text) => void save({ wipLimit: parseWipLimit(text) })}
          onClose={close}
        />
      )}
      {dialog === 'delete' && (
        <AsyncConfirmDialog
          title={t('list.deleteTitle', { name: list.name })}
          description={t('list.deleteHelp')}
          confirmLabel={t('list.delete')}
          destructive
          errorText={t('listDeleteFailed')}
          onConfirm={remove}
          onClose={close}
        />
      )}
    </>
  )
})

/** Anything but a number above zero means no limit. */
function parseWipLimit(text: string): number | null {
  const limit = Number.parseInt(text, 10)
  return limit > 0 ? Math.min(limit, BOARD_LIMITS.wipMax) : null
}

function useColumnChanges(boardId: string, { id }: BoardList) {
  const tellFailure = useTellFailure()
  const queryClient = useQueryClient()

  const readAgain = () => queryClient.invalidateQueries({ queryKey: boardKeys.board(boardId) })
  return {
    save: (change: ListChange) =>
      boardsApi
        .patchList(boardId, id, change)
        .then(readAgain)
        .catch((error) => tellFailure(error, 'listSaveFailed')),
    remove: () => boardsApi.deleteList(boardId, id).then(readAgain),
  }
}

interface ColumnFieldProps {
  title: string
  description?: string
  label: string
  placeholder?: string
  initial: string
  isRequired?: boolean
  isNumber?: boolean
  onSave: (text: string) => void
  onClose: () => void
}

/** A dialog around one field of a column. */
function ColumnField({
  title,
  description,
  label,
  placeholder,
  initial,
  isRequired = false,
  isNumber = false,
  onSave,
  onClose,
}: ColumnFieldProps) {
  const { t } = useI18nNamespace('boards')
  // Until something is typed the field follows the column, which somebody else may change.
  const [typed, setTyped] = useState<string | null>(null)
  const text = typed ?? initial
  return (
    <FormDialog
      title={title}
      description={description}
      submitLabel={t('save')}
      canSubmit={!isRequired || text.trim() !== ''}
      isSending={false}
      onSubmit={() => {
        onClose()
        if (text !== initial) onSave(text)
      }}
      onClose={onClose}
    >
      <Input
        autoFocus
        label={label}
        placeholder={placeholder}
        type={isNumber ? 'number' : 'text'}
        min={isNumber ? 1 : undefined}
        maxLength={BOARD_LIMITS.listNameLength}
        value={text}
        onChange={(event) => setTyped(event.target.value)}
      />
    </FormDialog>
  )
}
