/*
 * Turns typed or pasted text into a list of tokens that the caller owns. A separator, Enter, a
 * paste of several parts and leaving the field all end in `add`, which lets `addTokens` judge the
 * pieces, sends the accepted ones up through `onValuesChange` and puts the refused ones back into
 * the field with the reason of the first. The remove buttons and Backspace go through `remove`.
 * Both start from the `latest` ref rather than from `values`, which lags behind until the caller
 * has rendered the new list.
 */
import {
  type ChangeEvent,
  type ClipboardEvent,
  type KeyboardEvent,
  memo,
  type PointerEvent,
  useCallback,
  useEffect,
  useRef,
  useState,
} from 'react'
import { isComposing } from '../../composing'
import { joinClassNames } from '../../joinClassNames'
import { formatUiText, useUiLocale } from '../../locale'
import { useFieldId } from '../Field/Field'
import { Icon } from '../Icon/Icon'
import {
  addTokens,
  joinTokens,
  normalizeToken,
  splitTokens,
  TOKEN_INPUT_TEXTS,
  type TokenInputTexts,
  type TokenRules,
  type Validate,
} from './tokens'
import '../Chip/Chip.css'
import './TokenInput.css'

const COMMA = [',']
/** A field for tokens of a limited length still has room for several of them, as a paste brings them. */
const MIN_FIELD_LENGTH = 200

export interface TokenInputProps extends TokenRules {
  label: string
  values: readonly string[]
  onValuesChange: (values: string[]) => void
  /** Called with whether the field holds an entry that was refused. Saving now would lose it unnoticed. */
  onRefusedChange?: (isRefused: boolean) => void
  placeholder?: string
  /**
   * Applies `validate` alone to the text at each change; length, duplicates and the maximum are
   * checked only when a piece is added.
   */
  validateWhileTyping?: boolean
  /** Characters that end a token; line breaks always do. */
  separators?: readonly string[]
  help?: string
  /** Shown while the control has no error of its own. */
  error?: string
  mono?: boolean
  disabled?: boolean
  id?: string
  className?: string
}

/**
 * `memo` compares these by identity. `remove` and the texts keep theirs between key presses; a
 * `validate` written inline by the caller does not, and has the whole list drawn and checked again
 * whenever the caller renders.
 */
interface TokenListProps {
  label: string
  values: readonly string[]
  validate?: Validate
  texts: TokenInputTexts
  disabled: boolean
  onRemove: (index: number) => void
}

// Apart from the field, so that a key press neither draws nor checks a thousand tokens again.
const TokenList = memo(function TokenList({ label, values, validate, texts, disabled, onRemove }: TokenListProps) {
  return (
    <ul className="qv-tokens-list" aria-label={formatUiText(texts.list, { label, count: values.length })}>
      {values.map((value, index) => {
        // Tokens given by the caller never went through `addTokens`, so each is checked here. A
        // refused one stays in the list, marked, with the reason as its title.
        const refusal = validate?.(value)
        // The index in the key keeps equal values from the caller apart.
        return (
          <li
            key={`${value}\n${index}`}
            className={joinClassNames('qv-chip', 'qv-chip--tag', 'qv-token', refusal && 'is-invalid')}
          >
            <span className="qv-token-text" title={refusal || value}>
              {value}
            </span>
            {refusal && <span className="qv-sr">({texts.invalid})</span>}
            <button
              type="button"
              className="qv-token-x"
              aria-label={formatUiText(texts.remove, { value })}
              disabled={disabled}
              onClick={() => onRemove(index)}
            >
              <Icon name="close" size={12} stroke={2.2} />
            </button>
          </li>
        )
      })}
    </ul>
  )
})

/** Edits a list of short strings as removable tokens; what is refused stays in the field with the reason. */
export function TokenInput({
  label,
  values,
  onValuesChange,
  onRefusedChange,
  placeholder,
  maxItems,
  maxLength,
  validate,
  validateWhileTyping = false,
  separators = COMMA,
  normalize,
  help,
  error,
  mono = false,
  disabled = false,
  id: givenId,
  className,
}: TokenInputProps) {
  const id = useFieldId(givenId)
  const texts: TokenInputTexts = TOKEN_INPUT_TEXTS[useUiLocale()] ?? TOKEN_INPUT_TEXTS.tr
  const [pending, setPending] = useState('')
  const [ownError, setOwnError] = useState<string | null>(null)
  const [announcement, setAnnouncement] = useState('')
  const field = useRef<HTMLInputElement>(null)

  // The newest list, sent or received: several changes in one event must see each other.
  const received = useRef(values)
  const latest = useRef<readonly string[]>(values)
  // Compared by identity: a new array from the caller replaces whatever was sent, while a render
  // with the same array, such as one caused by typing, leaves the sent list in place.
  if (received.current !== values) {
    received.current = values
    latest.current = values
  }
  // Read through a ref, so that `send` and `remove` stay the same functions even if the caller
  // passes a new callback at each render.
  const report = useRef(onValuesChange)
  report.current = onValuesChange

  const isRefused = Boolean(ownError && pending.trim())
  // The cleanup reports false once the refusal is settled and also when the field unmounts, so no
  // true is left standing. If the callback changes meanwhile, the old one hears false and the new
  // one true.
  useEffect(() => {
    if (!isRefused) return
    onRefusedChange?.(true)
    return () => onRefusedChange?.(false)
  }, [isRefused, onRefusedChange])

  const send = useCallback((list: string[]) => {
    // Set before reporting, so that a further change in the same event builds on this list.
    latest.current = list
    report.current(list)
  }, [])

  // The pieces are complete and get checked; `rest` is the part still being typed and returns to
  // the field unchecked. With `c` already listed, typing `c,` gives the piece `c` and an empty
  // rest, so the field falls back to `c`.
  function add(pieces: readonly string[], rest = '') {
    const result = addTokens(latest.current, pieces, { maxItems, maxLength, validate, normalize })
    const { added, refused, refusal } = result
    if (added.length) {
      send(result.values)
      setAnnouncement(
        added.length === 1
          ? formatUiText(texts.added, { value: added[0]! })
          : formatUiText(texts.addedMany, { count: added.length }),
      )
    }
    // Refused pieces are split off again at the next key press: untrimmed, the rest would gain a blank each time.
    setPending(joinTokens([...refused, refused.length ? rest.trimStart() : rest], separators))
    // A string is the wording of `validate` itself and is shown as it is; an object names one of
    // the built-in texts; null clears an earlier error.
    setOwnError(
      typeof refusal === 'object' && refusal ? formatUiText(texts[refusal.key], { max: refusal.max ?? '' }) : refusal,
    )
  }

  const remove = useCallback(
    (index: number) => {
      const value = latest.current[index]
      if (value === undefined) return
      send(latest.current.filter((_, i) => i !== index))
      setAnnouncement(formatUiText(texts.removed, { value }))
      // The pressed button disappears with its token, and the keyboard focus would be lost with
      // it.
      field.current?.focus()
    },
    [send, texts],
  )

  function onChange(event: ChangeEvent<HTMLInputElement>) {
    const text = event.target.value
    const parts = splitTokens(text, separators)
    // What stands before the last separator is finished: `a,b` adds `a` and keeps `b` in the
    // field.
    if (parts.length > 1) return add(parts.slice(0, -1), parts.at(-1))
    setPending(text)
    const value = normalizeToken(text, normalize)
    setOwnError((validateWhileTyping && value && validate?.(value)) || null)
  }

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    if (isComposing(event)) return
    if (event.key === 'Enter') {
      // Also for an empty field, as Enter would otherwise submit a surrounding form.
      event.preventDefault()
      if (pending.trim()) add(splitTokens(pending, separators))
    } else if (event.key === 'Backspace' && !pending && latest.current.length && !event.currentTarget.selectionStart) {
      event.preventDefault()
      remove(latest.current.length - 1)
    }
  }

  function onPaste(event: ClipboardEvent<HTMLInputElement>) {
    const pasted = event.clipboardData.getData('text')
    // A paste without a separator is left to the browser and arrives through `onChange`. The
    // others are read from the clipboard, because a single-line input strips line breaks and would
    // merge `c` and `d` of two lines into `cd`.
    if (splitTokens(pasted, separators).length === 1) return
    event.preventDefault()
    const { selectionStart, selectionEnd } = event.currentTarget
    const start = selectionStart ?? pending.length
    // The paste takes the place of the selection before the split: `x,y` pasted in the middle of
    // `ab` gives `ax` and `yb`. The last part is added too, not kept as a rest.
    add(splitTokens(pending.slice(0, start) + pasted + pending.slice(selectionEnd ?? start), separators))
  }

  function onBlur() {
    // A text with an error was already judged, so it stays in the field with its reason.
    if (pending.trim() && !ownError) add(splitTokens(pending, separators))
  }

  function focusField(event: PointerEvent<HTMLElement>) {
    // Presses on tokens, buttons and the input bubble up to here; only one on the bare box may
    // move the focus.
    if (event.target !== event.currentTarget) return
    event.preventDefault()
    field.current?.focus()
  }

  const shownError = ownError || error
  // Each id is listed only under the condition that draws its element, so the description points
  // at nothing absent.
  const described = [help && `${id}-help`, shownError && `${id}-error`, maxItems !== undefined && `${id}-count`]

  return (
    <div className={joinClassNames('qv-field', 'qv-tokens', mono && 'qv-tokens--mono', className)}>
      <label className="qv-field-label" htmlFor={id}>
        {label}
      </label>
      <div
        className={joinClassNames(
          'qv-input',
          'qv-tokens-box',
          Boolean(shownError) && 'is-error',
          disabled && 'is-disabled',
        )}
        aria-disabled={disabled || undefined}
        onPointerDown={focusField}
        onMouseDown={(event) => event.target === event.currentTarget && event.preventDefault()}
      >
        {values.length > 0 && (
          <TokenList
            label={label}
            values={values}
            validate={validate}
            texts={texts}
            disabled={disabled}
            onRemove={remove}
          />
        )}
        <input
          ref={field}
          id={id}
          type="text"
          className="qv-tokens-input"
          value={pending}
          placeholder={placeholder}
          disabled={disabled}
          maxLength={maxLength === undefined ? undefined : Math.max(4 * maxLength, MIN_FIELD_LENGTH)}
          aria-invalid={shownError ? true : undefined}
          aria-describedby={joinClassNames(...described) || undefined}
          enterKeyHint="enter"
          autoComplete="off"
          spellCheck={false}
          onChange={onChange}
          onKeyDown={onKeyDown}
          onPaste={onPaste}
          onBlur={onBlur}
        />
      </div>
      {(help || maxItems !== undefined) && (
        <div className="qv-field-help qv-field-help--row">
          {help && <span id={`${id}-help`}>{help}</span>}
          {maxItems !== undefined && (
            <span id={`${id}-count`} className="qv-field-counter">{`${values.length} / ${maxItems}`}</span>
          )}
        </div>
      )}
      {shownError && (
        <div id={`${id}-error`} className="qv-field-help qv-tokens-error" role="alert">
          {shownError}
        </div>
      )}
      <span className="qv-sr" role="status" aria-live="polite">
        {announcement}
      </span>
    </div>
  )
}
