import type { CardDetail } from '@kelva/contract/boards'
import type { IsoTime } from '@kelva/contract/records'
import { Button, Input, ResponsivePopover } from '@kelva/ui'
import { useState } from 'react'
import { useI18nNamespace } from '../../../../core/texts/i18n'
import { DialogForm } from '../../../../shell/parts/DialogForm'
import { cardApi } from '../../api'
import { fromLocalInputValue, toLocalInputValue } from '../cardDates'
import type { WriteCard } from '../useCardWrite'
import './pickers.css'

const LATEST = '9999-12-31T23:59'

interface DuePickerProps {
  card: CardDetail
  write: WriteCard
}

export function DuePicker({ card, write }: DuePickerProps) {
  const { t } = useI18nNamespace('boards')
  const [isOpen, setIsOpen] = useState(false)
  function save(dueAt: IsoTime | null) {
    void write(() => cardApi.patch(card, { dueAt }))
    setIsOpen(false)
  }
  return (
    <ResponsivePopover
      open={isOpen}
      onOpenChange={setIsOpen}
      label={t('card.due')}
      trigger={
        <Button variant="secondary" size="sm" icon="clock">
          {t('card.due')}
        </Button>
      }
    >
      <DueChoice dueAt={card.dueAt} onSave={save} />
    </ResponsivePopover>
  )
}

/** Mounted while the picker is open, so that each time begins with the card's own date. */
function DueChoice({ dueAt, onSave }: { dueAt: IsoTime | null; onSave: (dueAt: IsoTime | null) => void }) {
  const { t } = useI18nNamespace('boards')
  const [value, setValue] = useState(() => toLocalInputValue(dueAt))
  // Browsers accept years with more digits, which no server does.
  const isSound = value !== '' && value.length <= LATEST.length
  return (
    <DialogForm
      className="board-picker board-picker--due"
      isSending={false}
      onSubmit={() => isSound && onSave(fromLocalInputValue(value))}
    >
      <Input
        type="datetime-local"
        autoFocus
        label={t('card.due')}
        help={t('card.dueHelp')}
        max={LATEST}
        value={value}
        onChange={(event) => setValue(event.target.value)}
      />
      <div className="board-picker-buttons">
        {dueAt && (
          <Button variant="ghost" size="sm" onClick={() => onSave(null)}>
            {t('card.removeDue')}
          </Button>
        )}
        <Button type="submit" size="sm" disabled={!isSound}>
          {t('save')}
        </Button>
      </div>
    </DialogForm>
  )
}
