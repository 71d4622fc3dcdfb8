/*
 * Turns one key press into a binding while the parent keeps the recording flag. A key event is
 * normalized for the action and checked against the other bindings: a problem is shown and
 * recording goes on, a free combination is handed over at once, and one that a built-in shortcut
 * uses waits for the user's consent. Recording ends through finish, which clears the local state,
 * tells the parent and puts the focus back on the key button.
 */
import type { Keybind } from '@kelva/contract/userSettings'
import { Button, Keycap, Tooltip } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  type BuiltinShortcut,
  type KeybindProblem,
  keybindFromEvent,
  keyLabel,
  normalizeKeybind,
  PUSH_TO_TALK_ACTION,
  shortcutForKeys,
  validateKeybind,
} from '../../core/frame/keybinds'
import { useKeyCapture } from './useKeyCapture'
import './keyboard.css'

/**
 * The parent owns both keys and recording: the callbacks only ask for a change, and what is shown
 * follows the next props.
 */
interface KeybindRecorderProps {
  action: string
  keys: readonly string[]
  recording: boolean
  onStart: () => void
  onCancel: () => void
  onRecorded: (keys: string[]) => void
  /** The user's other bindings, whose keys are taken. */
  others: readonly Keybind[]
}

/**
 * A valid combination held back because a built-in shortcut has it; nothing is saved until the
 * user confirms.
 */
interface Override {
  keys: string[]
  shortcut: BuiltinShortcut
}

/** Shows the keys of a binding, and takes new ones from the next key press. */
export function KeybindRecorder(props: KeybindRecorderProps) {
  const { action, keys, recording, onStart, onCancel, onRecorded, others } = props
  const { t } = useTranslation('settings')
  const { t: commonText } = useTranslation('common')
  const { t: shellText } = useTranslation('shell')
  const button = useRef<HTMLButtonElement>(null)
  const [problem, setProblem] = useState<KeybindProblem | null>(null)
  const [override, setOverride] = useState<Override | null>(null)

  // Local state is cleared before the parent is told, so the next recording starts with no old
  // problem or pending combination.
  function finish(end: () => void) {
    setProblem(null)
    setOverride(null)
    end()
    // The button that was pressed for this disappears.
    button.current?.focus()
  }

  function onKeyDown(event: KeyboardEvent) {
    // While consent is pending, keys are left alone, so Tab and Enter can work the two buttons and
    // no other key replaces the combination.
    if (override) return
    const hasModifier = event.ctrlKey || event.metaKey || event.altKey
    // Tab on its own still moves the focus, which lets keyboard users reach the cancel button.
    // With Ctrl, Meta or Alt it is taken like other keys.
    if (event.key === 'Tab' && !hasModifier) return
    event.preventDefault()
    event.stopPropagation()
    // Only a bare Escape cancels; with a modifier it goes on to be checked as a combination.
    if (event.key === 'Escape' && !hasModifier && !event.shiftKey) return finish(onCancel)
    const pressed = keybindFromEvent(event)
    // No combination yet, as when only Shift is down: recording waits for the next key.
    if (!pressed) return
    // Depends on the action: a plain K becomes Ctrl+K for toggleMute, for example. The checks
    // below must see this final form.
    const combination = normalizeKeybind(pressed, action)
    const found = validateKeybind(combination, others, action)
    // Also set when null, which clears the message of an earlier refused press.
    setProblem(found)
    if (found) return
    const shortcut = shortcutForKeys(combination)
    if (shortcut) setOverride({ keys: combination, shortcut })
    else finish(() => onRecorded(combination))
  }

  useKeyCapture(recording, onKeyDown)
  useEffect(() => {
    // Recording can be started by the parent, as for a newly added row, so the focus is brought
    // here and not left to a click.
    if (recording) button.current?.focus()
  }, [recording])

  const labels = keys.map(keyLabel)
  const shown = labels.length > 0 ? <Keycap keys={labels} /> : t('keybinds.unset')
  // The key button stays mounted in both states so that it can take the focus back; while
  // recording it has no click handler. A problem or a pending override replaces the hint.
  return (
    <div className="kb-recorder">
      <div className="kb-recorder-row">
        <button
          ref={button}
          type="button"
          className={`kb-keys ${recording ? 'is-recording' : ''}`}
          aria-live="polite"
          aria-label={
            recording
              ? t('keybinds.recording')
              : t('keybinds.change', { keys: labels.join(' + ') || t('keybinds.unset') })
          }
          onClick={recording ? undefined : onStart}
        >
          {recording ? t('keybinds.recording') : shown}
        </button>
        {recording && (
          <Tooltip content={t('keybinds.cancelHint')}>
            <Button size="sm" variant="ghost" onClick={() => finish(onCancel)}>
              {commonText('actions.cancel')}
            </Button>
          </Tooltip>
        )}
      </div>
      {recording && action !== PUSH_TO_TALK_ACTION && !problem && !override && (
        <p className="kb-hint">{t('keybinds.recordHint')}</p>
      )}
      {recording && problem && (
        <p className="kb-hint is-problem" role="alert">
          {t(`keybinds.problems.${problem}`)}
        </p>
      )}
      {recording && override && (
        <div className="kb-override" role="alert">
          <span>{t('keybinds.overrides', { shortcut: shellText(`shortcuts.${override.shortcut}`) })}</span>
          <Button size="sm" variant="secondary" onClick={() => finish(() => onRecorded(override.keys))}>
            {t('keybinds.useAnyway')}
          </Button>
        </div>
      )}
    </div>
  )
}
