import { BOARD_LIMITS, type CardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button, TextArea } from '@kelva/ui'
import { useEffect } from 'react'
import { useI18nNamespace } from '../../../../core/texts/i18n'
import { RichText } from '../../../chat'
import { cardApi } from '../../api'
import { cardDraft, dropCardDraft, isOvertaken, sendCardDraft, useCardDraft, writeCardDraft } from '../cardDrafts'
import type { WriteCard } from '../useCardWrite'
import { CardSection } from './CardSection'

interface CardDescriptionProps {
  card: CardDetail
  communityId: Snowflake
  canEdit: boolean
  write: WriteCard
}

export function CardDescription({ card, communityId, canEdit, write }: CardDescriptionProps) {
  const { t } = useI18nNamespace('boards')
  const draft = useCardDraft(card.id, 'description')
  // While it is being sent, the text shows as if it were saved; after a refusal the editor opens with it again.
  const isEditing = canEdit && draft !== undefined && draft.sent === undefined
  const shown = draft?.sent ?? card.description

  // An editor without any changes is closed when the dialog opens again.
  useEffect(() => {
    if (cardDraft(card.id, 'description')?.text === card.description) dropCardDraft(card.id, 'description')
  }, [card.id, card.description])

  const save = (description: string) => write(() => cardApi.patch(card, { description }))
  const editButton = canEdit && draft === undefined && (
    <Button variant="ghost" size="sm" icon="edit" onClick={() => writeCardDraft(card.id, 'description', shown, shown)}>
      {shown ? t('edit') : t('card.addDescription')}
    </Button>
  )
  return (
    <CardSection icon="file" title={t('card.description')} action={editButton}>
      {isEditing ? (
        <div className="board-form">
          <TextArea
            autoFocus
            rows={6}
            counter
            maxLength={BOARD_LIMITS.cardDescriptionLength}
            aria-label={t('card.description')}
            placeholder={t('card.descriptionPlaceholder')}
            value={draft.text}
            // The caret begins at the end of the text; a click still puts it elsewhere.
            onFocus={({ currentTarget }) => currentTarget.setSelectionRange(draft.text.length, draft.text.length)}
            onChange={(event) => writeCardDraft(card.id, 'description', event.target.value)}
          />
          {isOvertaken(draft, card.description) && (
            <Banner tone="warning" icon="edit">
              {t('card.overtaken')}
              <RichText content={card.description} communityId={communityId} />
            </Banner>
          )}
          <div className="board-form-buttons">
            <Button size="sm" onClick={() => void sendCardDraft(card.id, 'description', save)}>
              {t('save')}
            </Button>
            <Button variant="ghost" size="sm" onClick={() => dropCardDraft(card.id, 'description')}>
              {t('cancel')}
            </Button>
          </div>
        </div>
      ) : shown ? (
        <RichText content={shown} communityId={communityId} />
      ) : (
        <p className="board-section-empty">{t('card.noDescription')}</p>
      )}
    </CardSection>
  )
}
