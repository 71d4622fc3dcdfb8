/*
 * Collects a question, its options, a duration and the choice of several answers, and hands them
 * over as one poll draft. The problem is worked out from the question and rows at each render, but
 * shown only after a first attempt to submit. Rows are known by a key and not by their place, and
 * that key ties together the text, the emoji picker and the input that gets the focus. The dialog
 * sends nothing itself: it gives the draft to onSubmit and closes at once.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { PollDraft, Snowflake } from '@kelva/contract/records'
import { Button, Icon, IconButton, Input, isComposing, Segmented, Switch, useToast } from '@kelva/ui'
import { type KeyboardEvent, useRef, useState } from 'react'
import { EmojiPopover } from '../../../core/frame/shellModules'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { POLL_DURATIONS, type PollRow, pollProblem } from './pollDraft'
import './pollDialog.css'

const DEFAULT_DURATION = 24
/**
 * The dialog starts with this many rows, and their remove buttons are hidden when no more are
 * left.
 */
const MIN_ROWS = 2

/**
 * Counts on across dialogs and never goes back, so a key is not used again after its row is
 * removed. A reused key could give a new row the input of an old one.
 */
let rowsMade = 0
const newRow = (): PollRow => ({ key: rowsMade++, text: '', emoji: null })

interface PollDialogProps {
  onClose: () => void
  /**
   * Without a community, the emoji picker gets no channel either.
   */
  communityId?: Snowflake
  channelId: Snowflake
  /**
   * Read only at the first render; a later change does not touch what has been typed.
   */
  initialQuestion?: string
  /** The list shows the poll at once, and says what becomes of it. */
  onSubmit: (poll: PollDraft) => void
}

/** The dialog for a new poll. */
export function PollDialog({ onClose, communityId, channelId, initialQuestion = '', onSubmit }: PollDialogProps) {
  const { t } = useI18nNamespace('chat')
  const { toast } = useToast()
  // The inputs by the key of their row, so that removing a row does not shift the others.
  const fields = useRef(new Map<number, HTMLInputElement>())
  const [question, setQuestion] = useState(initialQuestion)
  // Made in a function, so that later renders do not use up keys for rows that nobody sees.
  const [rows, setRows] = useState<readonly PollRow[]>(() => [newRow(), newRow()])
  // Kept as text, since the segments compare text values, and turned into a number of hours at
  // submit.
  const [duration, setDuration] = useState(String(DEFAULT_DURATION))
  const [allowMultiselect, setAllowMultiselect] = useState(false)
  // Until the first attempt the button can be pressed and no error is shown. After it, the button
  // is disabled for as long as there is a problem.
  const [attempted, setAttempted] = useState(false)
  // The row is a key, not a place in the list.
  const [picker, setPicker] = useState<{ row: number; anchor: HTMLElement } | null>(null)

  const problem = pollProblem(question, rows)
  const isFull = rows.length >= LIMITS.pollOptions

  // Works on the current rows, so two changes before a render do not undo each other. A key that
  // is gone changes nothing.
  const changeRow = (key: number, changes: Partial<PollRow>) =>
    setRows((current) => current.map((row) => (row.key === key ? { ...row, ...changes } : row)))

  function addRow() {
    const row = newRow()
    setRows([...rows, row])
    // The new input exists only after the next render, so the focus waits for a frame.
    requestAnimationFrame(() => fields.current.get(row.key)?.focus())
  }

  /** Enter leads from the question, which has the index -1, to each option. */
  function goOn(event: KeyboardEvent, index: number) {
    // An Enter that ends the composition of a character belongs to the input method and must not
    // move on.
    if (event.key !== 'Enter' || isComposing(event)) return
    // Otherwise Enter would submit the form around the field.
    event.preventDefault()
    // From the question, -1 + 1 gives the first option, which is there because two rows always
    // remain. From the last of two, index 1, there is no rows[2]: a new row is added if this one
    // has text and the list is not full.
    const next = rows[index + 1]
    if (next) fields.current.get(next.key)?.focus()
    else if (rows[index]!.text.trim() && !isFull) addRow()
  }

  function submit() {
    // Set before the check, so that a refused attempt shows its problem.
    setAttempted(true)
    if (problem) return
    // Rows without text are left out: 'a', 'b' and an empty third row give two options. An option
    // without an emoji has no such key at all, rather than null.
    onSubmit({
      question: question.trim(),
      options: rows
        .filter(({ text }) => text.trim())
        .map(({ text, emoji }) => ({ text: text.trim(), ...(emoji && { emoji }) })),
      allowMultiselect,
      durationHours: Number(duration),
    })
    onClose()
  }

  return (
    <FormDialog
      title={t('pollCreate.title')}
      description={t('pollCreate.description')}
      submitLabel={t('pollCreate.submit')}
      canSubmit={!attempted || problem === null}
      isSending={false}
      size="md"
      onSubmit={submit}
      onClose={onClose}
    >
      <Input
        label={t('pollCreate.question')}
        placeholder={t('pollCreate.questionPlaceholder')}
        maxLength={LIMITS.pollQuestionLength}
        value={question}
        onChange={(event) => setQuestion(event.target.value)}
        onKeyDown={(event) => goOn(event, -1)}
      />

      <fieldset className="chat-poll-group">
        <legend>{t('pollCreate.options', { n: rows.length, max: LIMITS.pollOptions })}</legend>
        {rows.map(({ key, text, emoji }, index) => {
          // People count the options from 1.
          const n = index + 1
          return (
            <div key={key} className="chat-poll-row">
              <Input
                ref={(field) => {
                  // React runs the returned function when the input goes away or gets a new ref.
                  // The ref is new at each render, so the entry is deleted and set again under the
                  // same key.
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
              {/* It is shown before the text, but the Tab key comes to the text first. */}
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
          // An option takes only an emoji that is a character. For another one the row stays as it
          // is and a warning says why.
          if (!native) toast({ tone: 'warning', title: t('pollCreate.nativeOnly') })
          else if (picker) changeRow(picker.row, { emoji: native })
          return native !== undefined
        }}
      />
    </FormDialog>
  )
}
