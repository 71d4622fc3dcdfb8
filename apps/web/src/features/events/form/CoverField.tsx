/*
 * Lets the user pick, replace or remove the cover of an event. A visible button opens the hidden
 * file input, and the picked file goes to pickCover of the form, whose upload progress comes back
 * as the button's text. The cover and its upload are held by the form, not here.
 */
import { Button } from '@kelva/ui'
import { useId, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type { EventForm } from './useEventForm'

const IMAGE_TYPES = 'image/png,image/jpeg,image/webp,image/gif,image/avif'

export function CoverField({ form }: { form: EventForm }) {
  const { t } = useTranslation('events')
  const { draft, event, coverPercent, pickCover, removeCover } = form
  const labelId = useId()
  const input = useRef<HTMLInputElement>(null)
  // A newly uploaded cover counts first, then the event's saved one, as long as removeCover is not
  // set.
  const hasCover = draft.cover !== null || (Boolean(event?.coverUrl) && !draft.removeCover)
  return (
    <fieldset className="event-cover-field" aria-labelledby={labelId}>
      <div id={labelId} className="qv-t-label">
        {t('form.cover')}
      </div>
      <div className="event-cover-buttons">
        <Button size="sm" variant="secondary" icon="upload" onClick={() => input.current?.click()}>
          {coverPercent === null ? t('form.coverPick') : t('form.uploading', { percent: coverPercent })}
        </Button>
        {/* The button also cancels an upload that does not end. */}
        {(hasCover || coverPercent !== null) && (
          <Button size="sm" variant="ghost" onClick={removeCover}>
            {t('form.coverRemove')}
          </Button>
        )}
      </div>
      <p className="qv-t-caption qv-c-3">{t('form.coverHelp')}</p>
      <input
        ref={input}
        type="file"
        hidden
        accept={IMAGE_TYPES}
        onChange={({ target }) => {
          // The file is taken out before the value is cleared, because clearing also empties the
          // input's file list.
          const [file] = target.files ?? []
          // So that the same file can be picked again.
          target.value = ''
          if (file) pickCover(file)
        }}
      />
    </fieldset>
  )
}
