import { LIMITS } from '@kelva/contract/limits'
import type { PollDraft, Snowflake } from '@kelva/contract/records'
import { Button, Icon, IconButton, Input, isComposing, Modal, Segmented, Switch, useToast } from '@kelva/ui'
import { type FormEvent, type KeyboardEvent, useId, useRef, useState } from 'react'
import { EmojiPopover } from '../../../core/frame/shellModules'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { POLL_DURATIONS, type PollRow, pollProblem } from './pollDraft'
import './pollDialog.css'

const DEFAULT_DURATION = 24
const MIN_ROWS = 2

let rowsMade = 0
const newRow = (): PollRow => ({ key: rowsMade++, text: '', emoji: null })

interface PollDialogProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  communityId?: Snowflake
  channelId: Snowflake
  initialQuestion?: string
  /** The dialog stays open when it fails. */
  onSubmit: (poll: PollDraft) => void | Promise<void>
}

/** Where a poll is written. */
export function PollDialog({
  open,
  onOpenChange,
  communityId,
  channelId,
  initialQuestion = '',
  onSubmit,
}: PollDialogProps) {
  const { t } = useI18nNamespace('chat')
  const { toast } = useToast()
  const id = useId()
  const fields = useRef(new Map<number, HTMLInputElement>())
  const [question, setQuestion] = useState(initialQuestion)
  const [rows, setRows] = useState<readonly PollRow[]>(() => [newRow(), newRow()])
  const [duration, setDuration] = useState(String(DEFAULT_DURATION))
  const [allowMultiselect, setAllowMultiselect] = useState(false)
  const [busy, setBusy] = useState(false)
  const [attempted, setAttempted] = useState(false)
  const [picker, setPicker] = useState<{ row: number; anchor: HTMLElement } | null>(null)

  const problem = pollProblem(question, rows)
  const isFull = rows.length >= LIMITS.pollOptions

  const changeRow = (key: number, changes: Partial<PollRow>) =>
    setRows((current) => current.map((row) => (row.key === key ? { ...row, ...changes } : row)))

  function addRow() {
    const row = newRow()
    setRows([...rows, row])
    requestAnimationFrame(() => fields.current.get(row.key)?.focus())
  }

  function goOn(event: KeyboardEvent, index: number) {
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    const next = rows[index + 1]
    if (next) fields.current.get(next.key)?.focus()
    else if (rows[index]!.text.trim() && !isFull) addRow()
  }

  async function submit(event: FormEvent) {
    event.preventDefault()
    // The dialog stands inside the page's other forms in the order of components.
    event.stopPropagation()
    setAttempted(true)
    if (problem || busy) return
    setBusy(true)
    try {
      await onSubmit({
        question: question.trim(),
        options: rows
          .filter(({ text }) => text.trim())
          .map(({ text, emoji }) => ({ text: text.trim(), ...(emoji && { emoji }) })),
        allowMultiselect,
        durationHours: Number(duration),
      })
      onOpenChange(false)
    } catch {
      // Whoever sends the poll says why it failed.
    } finally {
      setBusy(false)
    }
  }

  return (
    <Modal
      open={open}
      onOpenChange={onOpenChange}
      title={t('pollCreate.title')}
      description={t('pollCreate.description')}
      dismissable={!busy}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={() => onOpenChange(false)}>
            {t('pollCreate.cancel')}
          </Button>
          <Button type="submit" form={id} loading={busy} disabled={attempted && problem !== null}>
            {t('pollCreate.submit')}
          </Button>
        </>
      }
    >
      <form id={id} className="chat-poll-form" onSubmit={submit}>
        <Input
          label={t('pollCreate.question')}
          placeholder={t('pollCreate.questionPlaceholder')}
          maxLength={LIMITS.pollQuestionLength}
          autoFocus
          value={question}
          onChange={(event) => setQuestion(event.target.value)}
        />

        <fieldset className="chat-poll-group">
          <legend>{t('pollCreate.options', { n: rows.length, max: LIMITS.pollOptions })}</legend>
          {rows.map(({ key, text, emoji }, index) => {
            const n = index + 1
            return (
              <div key={key} className="chat-poll-row">
                <button
                  type="button"
                  className="chat-poll-emoji"
                  aria-label={emoji ? t('pollCreate.emojiChange', { emoji, n }) : t('pollCreate.emojiAdd', { n })}
                  aria-haspopup="dialog"
                  aria-expanded={picker?.row === key}
                  onClick={({ currentTarget: anchor }) => setPicker(picker?.row === key ? null : { row: key, anchor })}
                >
                  {emoji ?? <Icon name="emoji" size={20} />}
                </button>
                <Input
                  ref={(field) => {
                    if (field) fields.current.set(key, field)
                    return () => void fields.current.delete(key)
                  }}
                  fieldClassName="chat-poll-field"
                  placeholder={t('pollCreate.optionPlaceholder', { n })}
                  aria-label={t('pollCreate.optionLabel', { n })}
                  maxLength={LIMITS.pollOptionLength}
                  value={text}
                  onChange={(event) => changeRow(key, { text: event.target.value })}
                  onKeyDown={(event) => goOn(event, index)}
                />
                {rows.length > MIN_ROWS && (
                  <IconButton
                    icon="close"
                    label={t('pollCreate.optionRemove', { n })}
                    onClick={() => setRows(rows.filter((row) => row.key !== key))}
                  />
                )}
              </div>
            )
          })}
          {!isFull && (
            <Button variant="ghost" size="sm" icon="plus" className="chat-poll-add" onClick={addRow}>
              {t('pollCreate.addOption')}
            </Button>
          )}
        </fieldset>

        <div className="chat-poll-group">
          <span className="qv-field-label">{t('pollCreate.duration')}</span>
          <Segmented
            label={t('pollCreate.duration')}
            value={duration}
            onValueChange={setDuration}
            options={POLL_DURATIONS.map((hours) => ({
              value: String(hours),
              label: t(`pollCreate.durations.h${hours}`),
            }))}
          />
        </div>

        <div className="chat-poll-multi">
          <div>
            <span className="qv-t-label">{t('pollCreate.multi')}</span>
            <span className="qv-t-sm qv-c-3">{t('pollCreate.multiHint')}</span>
          </div>
          <Switch checked={allowMultiselect} onCheckedChange={setAllowMultiselect} label={t('pollCreate.multi')} />
        </div>

        {attempted && problem && (
          <p role="alert" className="chat-poll-problem">
            {t(`pollCreate.error.${problem}`)}
          </p>
        )}
      </form>
      <EmojiPopover
        open={picker !== null}
        onOpenChange={() => setPicker(null)}
        anchor={picker?.anchor ?? null}
        communityId={communityId}
        channelId={communityId && channelId}
        label={t('pollCreate.emojiPicker')}
        side="right"
        align="start"
        onPick={({ native }) => {
          if (!native) toast({ tone: 'warning', title: t('pollCreate.nativeOnly') })
          else if (picker) changeRow(picker.row, { emoji: native })
          return native !== undefined
        }}
      />
    </Modal>
  )
}
