/*
 * Shows a forum's tags as chips of which several can be chosen, up to LIMITS.tagsPerPost. The
 * choice belongs to the parent, which gets a new array for each change. The required flag only
 * changes the label; the dialog does the check and passes the error in.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { ForumTag, Snowflake } from '@kelva/contract/records'
import { Chip, Tooltip, useToast } from '@kelva/ui'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { TagLabel } from './ForumToolbar'

interface PostTagPickerProps {
  tags: readonly ForumTag[]
  chosen: readonly Snowflake[]
  onChange: (chosen: Snowflake[]) => void
  required: boolean
  /** Whether tags that only moderators give can be chosen. */
  mayModerate: boolean
  error?: string
}

export function PostTagPicker({ tags, chosen, onChange, required, mayModerate, error }: PostTagPickerProps) {
  const { t } = useTranslation('threads')
  const { toast } = useToast()
  const id = useId()

  // Removal is tested first, so a chosen tag can be taken off even at the limit. A new tag goes to
  // the end, and one too many changes nothing but shows a toast.
  function toggle(tagId: Snowflake) {
    if (chosen.includes(tagId)) onChange(chosen.filter((other) => other !== tagId))
    else if (chosen.length < LIMITS.tagsPerPost) onChange([...chosen, tagId])
    else toast({ id: 'tag-limit', tone: 'warning', title: t('newPost.tagLimit', { n: LIMITS.tagsPerPost }) })
  }

  return (
    <fieldset className="qv-field forum-tagpick" aria-labelledby={id} aria-describedby={error && `${id}-error`}>
      <span id={id} className="qv-field-label">
        {t(required ? 'newPost.tagsRequired' : 'newPost.tags', { n: chosen.length, max: LIMITS.tagsPerPost })}
      </span>
      <div className="forum-chips">
        {tags.map((tag) => {
          const isClosed = !!tag.moderated && !mayModerate
          const chip = (
            <Chip key={tag.id} selected={chosen.includes(tag.id)} disabled={isClosed} onClick={() => toggle(tag.id)}>
              <TagLabel tag={tag} />
            </Chip>
          )
          // The outermost element of an entry needs the key, so the tooltip repeats it; the chip's
          // own key counts only when it stands alone.
          return isClosed ? (
            <Tooltip key={tag.id} content={t('newPost.moderatedTag')}>
              {chip}
            </Tooltip>
          ) : (
            chip
          )
        })}
      </div>
      {error && (
        <div id={`${id}-error`} className="qv-field-help forum-error" role="alert">
          {error}
        </div>
      )}
    </fieldset>
  )
}
