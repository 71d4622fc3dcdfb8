import type { BoardDetail, CardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Banner, useMobileLayout } from '@kelva/ui'
import { useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { cardApi } from '../api'
import { CardActions } from './CardActions'
import { CardFacts } from './CardFacts'
import { CardTitleEditor } from './CardTitleEditor'
import { cardRights } from './cardRights'
import { CardChecklist } from './sections/CardChecklist'
import { CardComments } from './sections/CardComments'
import { CardDescription } from './sections/CardDescription'
import { CardFiles } from './sections/CardFiles'
import { CardHistory } from './sections/CardHistory'
import { useCardUploads } from './sections/useCardUploads'
import { useCardWrite } from './useCardWrite'
import './cardDialog.css'

interface CardBodyProps {
  communityId: Snowflake
  detail: BoardDetail
  card: CardDetail
  onClose: () => void
}

export function CardBody({ communityId, detail, card, onClose }: CardBodyProps) {
  const { t } = useI18nNamespace('boards')
  const isMobile = useMobileLayout()
  const meId = useGatewayStore((state) => state.me?.id)
  const rights = cardRights(detail.board, card, meId)
  const people = useMemo(
    () => new Map([...detail.users, ...card.users].map((user) => [user.id, user])),
    [detail.users, card.users],
  )
  const write = useCardWrite()
  const uploads = useCardUploads(card)

  const actions = (
    <CardActions
      communityId={communityId}
      detail={detail}
      card={card}
      rights={rights}
      write={write}
      onFiles={uploads.add}
      onClose={onClose}
    />
  )
  return (
    <div className="board-dialog-body">
      <div className="board-dialog-main">
        <CardTitleEditor
          title={card.title}
          canEdit={rights.edit}
          onSave={(title) => write(() => cardApi.patch(card, { title }))}
        />
        {card.archivedAt && (
          <Banner tone="warning" icon="warning">
            {t('card.archived')}
          </Banner>
        )}
        <CardFacts card={card} labels={detail.labels} people={people} canTick={rights.tick} write={write} />
        {isMobile && actions}
        <CardDescription card={card} communityId={communityId} canEdit={rights.edit} write={write} />
        <CardFiles card={card} canEdit={rights.edit} people={people} uploads={uploads} />
        <CardChecklist card={card} rights={rights} write={write} />
        <CardComments card={card} communityId={communityId} people={people} canManage={rights.manage} write={write} />
        <CardHistory card={card} people={people} />
      </div>
      {!isMobile && actions}
    </div>
  )
}
