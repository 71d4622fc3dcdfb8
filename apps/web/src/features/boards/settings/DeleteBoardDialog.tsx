import type { Board } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Input, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { stillHere } from '../../../core/routes/stillHere'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { boardKeys, boardsApi } from '../api'

interface DeleteBoardDialogProps {
  communityId: Snowflake
  board: Board
  onCancel: () => void
  onDeleted: () => void
}

/** Deletes a board after its name was typed. */
export function DeleteBoardDialog({ communityId, board, onCancel, onDeleted }: DeleteBoardDialogProps) {
  const { t } = useI18nNamespace('boards')
  const { toast } = useToast()
  const navigate = useNavigate()
  const queryClient = useQueryClient()
  const [typed, setTyped] = useState('')
  const { id, name } = board

  async function remove() {
    const isHere = stillHere()
    await boardsApi.delete(id)
    void queryClient.invalidateQueries({ queryKey: boardKeys.list(communityId) })
    onDeleted()
    if (isHere()) void navigate(`/c/${communityId}/boards`, { replace: true })
    toast({ tone: 'success', title: t('settings.deleted', { name }) })
  }

  return (
    <AsyncConfirmDialog
      title={t('settings.deleteTitle', { name })}
      description={t('settings.deleteHelp')}
      confirmLabel={t('settings.delete')}
      destructive
      losesText={false}
      canConfirm={typed.trim() === name}
      onConfirm={remove}
      onClose={onCancel}
    >
      <Input
        label={t('settings.typeName')}
        placeholder={name}
        autoFocus
        autoComplete="off"
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
      />
    </AsyncConfirmDialog>
  )
}
