import type { Snowflake } from '@kelva/contract/records'
import { Button, Icon, isComposing, TextArea, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type KeyboardEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useOwnEscape } from '../../../shell/parts/useOwnEscape'
import { refreshSavedLists } from '../inbox/inboxRows'
import { setSaved } from './savedMessages'
import './saved.css'

const NOTE_LENGTH = 256

interface SavedNoteEditorProps {
  messageId: Snowflake
  channelId: Snowflake
  note: string | null
}

/** The user's own note beside a saved message. */
export function SavedNoteEditor({ messageId, channelId, note }: SavedNoteEditorProps) {
  const { t } = useTranslation('notifications')
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const queryClient = useQueryClient()
  /** Null while the note is only shown. */
  const [text, setText] = useState<string | null>(null)
  const [isSaving, setIsSaving] = useState(false)
  const form = useRef<HTMLFormElement>(null)
  useOwnEscape(text !== null, form, () => !isSaving && setText(null))

  async function save() {
    if (text === null || isSaving) return
    setIsSaving(true)
    try {
      await setSaved(messageId, channelId, true, text.trim() || null)
      await refreshSavedLists(queryClient)
      toast({ id: 'saved-note', tone: 'success', title: t('savedPage.noteSaved') })
      // What was written on meanwhile is still to be saved.
      setText((now) => (now === text ? null : now))
    } catch (error) {
      toast({ tone: 'error', title: errorText(error) })
    } finally {
      setIsSaving(false)
    }
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return
    event.preventDefault()
    void save()
  }

  if (text === null) {
    return (
      <div className="saved-note">
        {note && (
          <p>
            <Icon name="edit" size={14} />
            {note}
          </p>
        )}
        <Button size="sm" variant="ghost" icon="edit" onClick={() => setText(note ?? '')}>
          {t(note ? 'savedPage.editNote' : 'savedPage.addNote')}
        </Button>
      </div>
    )
  }
  return (
    <form
      ref={form}
      className="saved-note is-editing"
      onSubmit={(event) => {
        event.preventDefault()
        void save()
      }}
    >
      <TextArea
        rows={2}
        aria-label={t('savedPage.note')}
        placeholder={t('savedPage.notePlaceholder')}
        maxLength={NOTE_LENGTH}
        counter
        autoFocus
        onFocus={({ currentTarget: area }) => area.setSelectionRange(area.value.length, area.value.length)}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={onKeyDown}
      />
      <div className="saved-note-acts">
        <Button size="sm" variant="ghost" disabled={isSaving} onClick={() => setText(null)}>
          {t('savedPage.cancel')}
        </Button>
        <Button size="sm" type="submit" loading={isSaving}>
          {t('savedPage.saveNote')}
        </Button>
      </div>
    </form>
  )
}
