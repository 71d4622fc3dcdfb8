import { BOARD_LIMITS, type Board, type BoardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Button, Input, Modal, TextArea } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useId, useMemo, useState } from 'react'
import { updateCachedData } from '../../../core/server/cachedData'
import { readIfLost } from '../../../core/server/readIfLost'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DialogForm } from '../../../shell/parts/DialogForm'
import { useDraft } from '../../../shell/parts/draft'
import { mergeLists } from '../../../shell/parts/edits'
import { OvertakenNote } from '../../../shell/parts/OvertakenNote'
import { useAction } from '../../../shell/parts/useAction'
import { type BoardChange, boardKeys, boardsApi } from '../api'
import { useFailureText } from '../card/useCardWrite'
import { AccessChoice } from './AccessChoice'
import { BoardLabelEditor } from './BoardLabelEditor'
import { DeleteBoardDialog } from './DeleteBoardDialog'
import './settings.css'

interface BoardSettingsDialogProps {
  communityId: Snowflake
  detail: BoardDetail
  onClose: () => void
}

type Fields = Required<BoardChange>

const fieldsOf = ({ name, description, viewAll, viewRoleIds, editAll, editRoleIds }: Board): Fields => ({
  name,
  description,
  viewAll,
  viewRoleIds,
  editAll,
  editRoleIds,
})

const trimmed = (changes: BoardChange): BoardChange =>
  Object.fromEntries(
    Object.entries(changes).map(([field, value]) => [field, typeof value === 'string' ? value.trim() : value]),
  )

/** Roles are chosen one by one: what two people choose at the same time counts for both. */
const MERGES = { viewRoleIds: mergeLists<Snowflake>, editRoleIds: mergeLists<Snowflake> }

/** A board's name, its visibility and its members. Changes by others meanwhile are kept. */
export function BoardSettingsDialog({ communityId, detail, onClose }: BoardSettingsDialogProps) {
  const { t } = useI18nNamespace('boards')
  const { board, labels } = detail
  const base = useMemo(() => fieldsOf(board), [board])
  const { value = base, isOvertaken, update, save: saveDraft } = useDraft(base, board.id, MERGES)
  const { isBusy: isSaving, run } = useAction(useFailureText()('saveFailed'))
  const queryClient = useQueryClient()
  const [isDeleting, setIsDeleting] = useState(false)
  const formId = useId()
  const canSave = value.name.trim() !== ''

  const queryKey = boardKeys.board(board.id)
  const readAgain = () => queryClient.invalidateQueries({ queryKey })
  const save = () =>
    run(() => saveDraft((changes) => readIfLost(boardsApi.patch(board.id, trimmed(changes)), readAgain)), {
      done: (saved) => {
        if (saved) updateCachedData<BoardDetail>(queryClient, { queryKey }, (cached) => ({ ...cached, board: saved }))
        void queryClient.invalidateQueries({ queryKey: boardKeys.list(communityId) })
        onClose()
        return t('settings.saved')
      },
    })

  return (
    <>
      <Modal
        open
        onOpenChange={(open) => !open && onClose()}
        size="lg"
        title={t('settings.title')}
        dismissable={!isSaving}
        footer={
          <>
            <Button
              variant="danger-ghost"
              icon="delete"
              className="board-delete"
              disabled={isSaving}
              onClick={() => setIsDeleting(true)}
            >
              {t('settings.delete')}
            </Button>
            <Button variant="ghost" disabled={isSaving} onClick={onClose}>
              {t('cancel')}
            </Button>
            <Button type="submit" form={formId} loading={isSaving} disabled={!canSave}>
              {t('save')}
            </Button>
          </>
        }
      >
        <DialogForm
          id={formId}
          className="board-settings"
          isSending={isSaving}
          onSubmit={() => void (canSave && save())}
        >
          <Input
            label={t('name')}
            autoComplete="off"
            maxLength={BOARD_LIMITS.nameLength}
            value={value.name}
            onChange={(event) => update({ name: event.target.value })}
          />
          <TextArea
            label={t('description')}
            rows={2}
            maxLength={BOARD_LIMITS.descriptionLength}
            value={value.description}
            onChange={(event) => update({ description: event.target.value })}
          />
          <AccessChoice
            communityId={communityId}
            kind="view"
            all={value.viewAll}
            roleIds={value.viewRoleIds}
            onAll={(viewAll) => update({ viewAll })}
            onRoles={(viewRoleIds) => update({ viewRoleIds })}
          />
          <AccessChoice
            communityId={communityId}
            kind="edit"
            all={value.editAll}
            roleIds={value.editRoleIds}
            onAll={(editAll) => update({ editAll })}
            onRoles={(editRoleIds) => update({ editRoleIds })}
          />
          <OvertakenNote isOvertaken={isOvertaken && !isSaving} />
        </DialogForm>
        <BoardLabelEditor boardId={board.id} labels={labels} />
      </Modal>
      {isDeleting && (
        <DeleteBoardDialog
          communityId={communityId}
          board={board}
          onCancel={() => setIsDeleting(false)}
          onDeleted={onClose}
        />
      )}
    </>
  )
}
