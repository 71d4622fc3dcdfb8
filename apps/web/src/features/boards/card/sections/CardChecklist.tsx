import { BOARD_LIMITS, type CardDetail } from '@kelva/contract/boards'
import { Button, Checkbox, IconButton, Input, isComposing, joinClassNames, Meter } from '@kelva/ui'
import { useI18nNamespace } from '../../../../core/texts/i18n'
import { useUnsentText } from '../../../../shell/parts/useUnsentText'
import { cardApi } from '../../api'
import { UnsentLines } from '../../UnsentLines'
import { sendLine } from '../../unsentLines'
import { addToCard } from '../addToCard'
import type { CardRights } from '../cardRights'
import type { WriteCard } from '../useCardWrite'
import { CardSection } from './CardSection'

interface CardChecklistProps {
  card: CardDetail
  rights: CardRights
  write: WriteCard
}

export function CardChecklist({ card, rights, write }: CardChecklistProps) {
  const { t } = useI18nNamespace('boards')
  const items = card.checklistItems
  if (items.length === 0 && !rights.edit) return null
  const done = items.filter((item) => item.done).length
  return (
    <CardSection icon="check" title={t('card.checklist')}>
      {items.length > 0 && (
        <Meter
          kind="progress"
          size="sm"
          label={t('card.checklist')}
          hideLabel
          value={done}
          max={items.length}
          valueText={`${done}/${items.length}`}
        />
      )}
      {items.length > 0 && (
        <ul className="board-checklist">
          {items.map((item) => (
            <li key={item.id} className={joinClassNames('board-check', item.done && 'is-done')}>
              <Checkbox
                label={item.text}
                checked={item.done}
                disabled={!rights.tick}
                onCheckedChange={(next) => void write(() => cardApi.tickItem(card, item.id, next))}
              />
              <span className="board-check-text">{item.text}</span>
              {rights.edit && (
                <IconButton
                  icon="close"
                  size="sm"
                  label={t('card.removeItem', { text: item.text })}
                  onClick={() => void write(() => cardApi.removeItem(card, item.id))}
                />
              )}
            </li>
          ))}
        </ul>
      )}
      {rights.edit && <AddItem card={card} write={write} />}
    </CardSection>
  )
}

function AddItem({ card, write }: Omit<CardChecklistProps, 'rights'>) {
  const { t } = useI18nNamespace('boards')
  const place = `item ${card.id}`
  const [text, setText] = useUnsentText(place)
  function submit() {
    if (!text.trim()) return
    setText('')
    sendLine(place, text.trim(), (line) =>
      write(() => addToCard(card, 'checklistItems', { text: line }, () => cardApi.addItem(card, line))),
    )
  }
  return (
    <>
      <UnsentLines place={place} text={text} setText={setText} />
      <div className="board-add-item">
        <Input
          size="sm"
          aria-label={t('card.newItem')}
          placeholder={t('card.newItem')}
          maxLength={BOARD_LIMITS.checklistItemLength}
          value={text}
          onChange={(event) => setText(event.target.value)}
          onKeyDown={(event) => {
            if (event.key === 'Enter' && !isComposing(event)) submit()
          }}
        />
        <Button variant="secondary" size="sm" disabled={!text.trim()} onClick={submit}>
          {t('card.addItem')}
        </Button>
      </div>
    </>
  )
}
