import { EMOJI_NAME_LENGTH, normalizeEmojiName } from '@kelva/contract/emojiNames'
import type { CommunityEmoji } from '@kelva/contract/integrations'
import type { Snowflake } from '@kelva/contract/records'
import { IconButton, Input, isComposing, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type FocusEvent, type KeyboardEvent, type MouseEvent, useEffect, useRef, useState } from 'react'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { settingsEscapeLock } from '../../../shell/parts/unsaved'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { renameEmoji } from '../api'
import { emojiErrorKind, emojiNameProblem } from './emojiRules'

let openFields = 0

/** Escape ends a renaming, not the page, while any emoji is being renamed. */
function useOwnEscape() {
  useEffect(() => {
    openFields++
    settingsEscapeLock.active = true
    return () => {
      openFields--
      settingsEscapeLock.active = openFields > 0
    }
  }, [])
}

/** Some browsers move the focus to a pressed button and others to nowhere; either would count as leaving the field. */
const keepFocus = (event: MouseEvent) => event.preventDefault()

interface EmojiNameFieldProps {
  communityId: Snowflake
  emojis: readonly CommunityEmoji[]
  emoji: CommunityEmoji
  /** Called when the renaming ends, with whether the user is still here and needs a place for the focus. */
  onEnd: (returnsFocus: boolean) => void
}

/** Another name for an emoji, in its place in the list. */
export function EmojiNameField({ communityId, emojis, emoji, onEnd }: EmojiNameFieldProps) {
  const { t } = useCommunitySettingsI18n()
  const errorText = useApiErrorText()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const cell = useRef<HTMLDivElement>(null)
  // Until something is typed the field follows the emoji, which somebody else may rename.
  const [typed, setTyped] = useState<string | null>(null)
  const {
    isSending: isSaving,
    error,
    setError,
    submit,
  } = useSubmission((reason) =>
    emojiErrorKind(reason) === 'NAME_TAKEN' ? t('emojis.errors.NAME_TAKEN') : errorText(reason),
  )
  const draft = typed ?? emoji.name
  useOwnEscape()

  const hasFocus = () => cell.current?.contains(document.activeElement) ?? false

  function save() {
    if (isSaving) return
    const problem = emojiNameProblem(draft, emojis, emoji.name)
    if (problem) return setError(t(`emojis.errors.${problem}`))
    const name = normalizeEmojiName(draft)
    if (!name || name === emoji.name) return onEnd(hasFocus())
    const wasHere = hasFocus()
    void submit(async () => {
      await renameEmoji(queryClient, communityId, emoji.id, name)
      toast({ id: 'cs-emoji-renamed', tone: 'success', title: t('emojis.renamed') })
      // A button that was pressed by keyboard has lost the focus by being disabled.
      onEnd(wasHere && (hasFocus() || document.activeElement === document.body))
    })
  }

  function onKeyDown(event: KeyboardEvent) {
    if (isComposing(event) || isSaving) return
    if (event.key === 'Escape') {
      event.preventDefault()
      onEnd(true)
    } else if (event.key === 'Enter' && event.target instanceof HTMLInputElement) {
      // The focus may go to the button that begins a renaming, which the same key would press.
      event.preventDefault()
      save()
    }
  }

  function onBlur({ relatedTarget }: FocusEvent) {
    // The focus is still here when the whole window has lost it.
    if (cell.current?.contains(relatedTarget) || hasFocus()) return
    save()
  }

  return (
    <div ref={cell} className="adm-emoji-rename" onKeyDown={onKeyDown} onBlur={onBlur}>
      <Input
        autoFocus
        size="sm"
        aria-label={t('emojis.nameInput')}
        maxLength={EMOJI_NAME_LENGTH}
        spellCheck={false}
        autoComplete="off"
        autoCapitalize="none"
        readOnly={isSaving}
        value={draft}
        error={error}
        onChange={(event) => {
          setTyped(event.target.value)
          setError(null)
        }}
      />
      <IconButton
        icon="check"
        size="sm"
        label={t('emojis.save')}
        disabled={isSaving}
        onMouseDown={keepFocus}
        onClick={save}
      />
      <IconButton
        icon="close"
        size="sm"
        label={t('emojis.cancel')}
        disabled={isSaving}
        onMouseDown={keepFocus}
        onClick={() => onEnd(true)}
      />
    </div>
  )
}
