import { BOARD_LIMITS, type BoardLabel } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { ROLE_COLORS, type RoleColor } from '@kelva/tokens/roleColors'
import { Button, IconButton, Input } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type FormEvent, useState } from 'react'
import { handOnFocus } from '../../../core/hooks/handOnFocus'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { ColorSwatches } from '../../../shell/parts/ColorSwatches'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { boardKeys, boardsApi } from '../api'
import { LabelChip } from '../card/chips'
import { useTellFailure } from '../card/useCardWrite'

interface BoardLabelEditorProps {
  boardId: Snowflake
  labels: readonly BoardLabel[]
}

/** The labels of a board. Each change is sent at once. */
export function BoardLabelEditor({ boardId, labels }: BoardLabelEditorProps) {
  const { t } = useI18nNamespace('boards')
  const { t: tSettings } = useCommunitySettingsI18n()
  const [name, setName] = useState('')
  const [color, setColor] = useState<RoleColor>(ROLE_COLORS[0])
  const { isSending, send } = useLabelChange(boardId)

  async function add(event: FormEvent) {
    event.preventDefault()
    if (await send(() => boardsApi.createLabel(boardId, { name: name.trim(), color }))) {
      setName((current) => (current === name ? '' : current))
    }
  }

  return (
    <div ref={handOnFocus} className="board-labels">
      <div className="qv-t-label dialog-label">{t('settings.labels')}</div>
      {labels.length > 0 && (
        <ul className="board-label-list">
          {labels.map((label) => (
            <li key={label.id}>
              <LabelChip label={label} large />
              <IconButton
                size="sm"
                icon="delete"
                label={t('settings.deleteLabel', { name: label.name || t('label.unnamed') })}
                onClick={() => void send(() => boardsApi.deleteLabel(boardId, label.id))}
              />
            </li>
          ))}
        </ul>
      )}
      <form className="board-label-form" onSubmit={(event) => void add(event)}>
        <Input
          aria-label={t('settings.labelName')}
          placeholder={t('settings.labelName')}
          autoComplete="off"
          maxLength={BOARD_LIMITS.labelNameLength}
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
        <ColorSwatches
          label={t('settings.labelColor')}
          colors={ROLE_COLORS}
          value={color}
          onChange={(next) => next && setColor(next as RoleColor)}
          nameOf={(one) => tSettings(`roles.colors.${one}`)}
        />
        <Button type="submit" size="sm" variant="secondary" loading={isSending}>
          {t('settings.addLabel')}
        </Button>
      </form>
    </div>
  )
}

/** One change at a time; the board is read anew before the next. */
function useLabelChange(boardId: Snowflake) {
  const queryClient = useQueryClient()
  const tellFailure = useTellFailure()
  const { isBusy: isSending, run } = useOneAtATime()

  /** Gives whether it was done. */
  async function send(request: () => Promise<unknown>): Promise<boolean> {
    const isDone = await run(async () => {
      try {
        await request()
        await queryClient.invalidateQueries({ queryKey: boardKeys.board(boardId) })
        return true
      } catch (error) {
        tellFailure(error)
      }
    })
    return isDone ?? false
  }
  return { isSending, send }
}
