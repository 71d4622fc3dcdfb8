import { BOARD_PRIORITIES, type BoardDetail, type CardDetail, LAST_CARD_INDEX } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Button, Menu, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { copyText } from '../../../core/host/clipboard'
import { linkOrigin } from '../../../core/host/config'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { cardApi } from '../api'
import { dropCard } from '../cachedCards'
import type { CardRights } from './cardRights'
import { AssigneePicker } from './pickers/AssigneePicker'
import { DuePicker } from './pickers/DuePicker'
import { LabelPicker } from './pickers/LabelPicker'
import { useFilePicker } from './sections/useFilePicker'
import type { WriteCard } from './useCardWrite'

interface CardActionsProps {
  communityId: Snowflake
  detail: BoardDetail
  card: CardDetail
  rights: CardRights
  write: WriteCard
  onFiles: (files: readonly File[]) => void
  onClose: () => void
}

/** The actions for the card: adding parts to it, and moving it. */
export function CardActions({ communityId, detail, card, rights, write, onFiles, onClose }: CardActionsProps) {
  const { t } = useI18nNamespace('boards')
  const files = useFilePicker(onFiles)
  return (
    <aside className="board-actions" aria-label={t('card.actions')}>
      {rights.edit && (
        <div className="board-actions-group">
          <div className="qv-t-micro qv-c-3">{t('card.add')}</div>
          <AssigneePicker communityId={communityId} card={card} write={write} />
          <LabelPicker labels={detail.labels} card={card} canManage={rights.manage} write={write} />
          <DuePicker card={card} write={write} />
          <PriorityMenu card={card} write={write} />
          <Button variant="secondary" size="sm" icon="upload" onClick={files.open}>
            {t('card.attach')}
          </Button>
          {files.input}
        </div>
      )}
      <div className="board-actions-group">
        <div className="qv-t-micro qv-c-3">{t('card.actionsTitle')}</div>
        {rights.tick && !card.archivedAt && <MoveMenu lists={detail.lists} card={card} write={write} />}
        <CopyLinkButton communityId={communityId} card={card} />
        {rights.edit &&
          (card.archivedAt ? (
            <Button
              variant="secondary"
              size="sm"
              icon="refresh"
              onClick={() => void write(() => cardApi.restore(card))}
            >
              {t('card.restore')}
            </Button>
          ) : (
            <Button variant="secondary" size="sm" icon="save" onClick={() => void write(() => cardApi.archive(card))}>
              {t('card.archive')}
            </Button>
          ))}
        {rights.manage && card.archivedAt && <DeleteButton card={card} onDeleted={onClose} />}
      </div>
    </aside>
  )
}

interface CardControlProps {
  card: CardDetail
  write: WriteCard
}

function PriorityMenu({ card, write }: CardControlProps) {
  const { t } = useI18nNamespace('boards')
  const items = [null, ...BOARD_PRIORITIES].map((priority) => ({
    id: priority ?? 'none',
    label: t(`priority.${priority ?? 'none'}`),
    checked: card.priority === priority,
    onSelect: () => void write(() => cardApi.patch(card, { priority })),
  }))
  return (
    <Menu items={items} label={t('card.priority')}>
      <Button variant="secondary" size="sm" icon="flame">
        {t('card.priority')}
      </Button>
    </Menu>
  )
}

function MoveMenu({ lists, card, write }: CardControlProps & { lists: BoardDetail['lists'] }) {
  const { t } = useI18nNamespace('boards')
  const items = lists.map(({ id, name }) => ({
    id,
    label: name,
    checked: card.listId === id,
    onSelect: () => void write(() => cardApi.move(card, id, LAST_CARD_INDEX)),
  }))
  return (
    <Menu items={items} label={t('card.move')}>
      <Button variant="secondary" size="sm" icon="forward">
        {t('card.move')}
      </Button>
    </Menu>
  )
}

function CopyLinkButton({ communityId, card }: { communityId: Snowflake; card: CardDetail }) {
  const { t } = useI18nNamespace('boards')
  const { toast } = useToast()
  async function copy() {
    const isCopied = await copyText(`${linkOrigin}/c/${communityId}/boards/${card.boardId}?card=${card.id}`)
    toast({
      id: 'copied',
      tone: isCopied ? 'success' : 'error',
      title: t(isCopied ? 'card.linkCopied' : 'card.linkFailed'),
    })
  }
  return (
    <Button variant="secondary" size="sm" icon="link" onClick={() => void copy()}>
      {t('card.copyLink')}
    </Button>
  )
}

function DeleteButton({ card, onDeleted }: { card: CardDetail; onDeleted: () => void }) {
  const { t } = useI18nNamespace('boards')
  const queryClient = useQueryClient()
  const [isAsking, setIsAsking] = useState(false)
  async function remove() {
    await cardApi.delete(card)
    onDeleted()
    dropCard(queryClient, card)
  }
  return (
    <>
      <Button variant="danger" size="sm" icon="delete" onClick={() => setIsAsking(true)}>
        {t('card.delete')}
      </Button>
      {isAsking && (
        <AsyncConfirmDialog
          destructive
          title={t('card.deleteTitle')}
          description={t('card.deleteHelp')}
          confirmLabel={t('card.delete')}
          onConfirm={remove}
          onClose={() => setIsAsking(false)}
        />
      )}
    </>
  )
}
