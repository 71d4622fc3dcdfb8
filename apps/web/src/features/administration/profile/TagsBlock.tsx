/*
 * Edits a list of tags that the caller owns, while the text being typed and the problem with it
 * are kept here. Enter, a comma, the button and leaving the field all lead to add, which runs each
 * piece through addCommunityTag and reports the new list once. What cannot be taken stays in the
 * field with its error, and leaving the field does not try it again while that error stands.
 */
import { LIMITS } from '@kelva/contract/limits'
import { Button, Chip, Input, isComposing } from '@kelva/ui'
import { useCallback, useRef, useState } from 'react'
import { useRefusedEntry } from '../../../shell/parts/refusedEntries'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SettingsBlock } from '../../../shell/settingsKit'
import { addCommunityTag, type TagProblem } from './profileDraft'

const MAX = LIMITS.communityTags
/** Several tags may be pasted at once. */
const PASTE_LENGTH = 4 * MAX * LIMITS.tagLength

interface TagsBlockProps {
  tags: string[]
  onChange: (tags: string[]) => void
}

/** The words that people can find a community by. */
export function TagsBlock({ tags, onChange }: TagsBlockProps) {
  const { t } = useCommunitySettingsI18n()
  const [typed, setTyped] = useState('')
  const [problem, setProblem] = useState<TagProblem | null>(null)
  const isFull = tags.length >= MAX
  // A list that is already over the limit shows 'full' whatever was typed. With exactly MAX tags
  // there is no error yet, although the entry is closed.
  const shown = tags.length > MAX ? 'full' : problem
  const field = useRef<HTMLInputElement>(null)
  const empty = useCallback(() => {
    setTyped('')
    setProblem(null)
  }, [])
  // Both callbacks are memoized, so they stay the same from render to render. The field is looked
  // up only when asked for, because the ref is still null during the first render.
  useRefusedEntry(
    problem !== null,
    useCallback(() => field.current, []),
    empty,
  )

  /** Adds one tag after the other; the first that cannot be taken stays to be corrected. */
  function add(typedTags: string) {
    const texts = typedTags.split(',')
    // Collects the accepted tags, so that each piece is checked against the ones before it. The
    // `tags` prop does not change during the loop.
    let next = tags
    for (const [index, text] of texts.entries()) {
      const result = addCommunityTag(next, text)
      if ('tags' in result) next = result.tags
      else if (result.error !== 'empty') {
        // With no tags yet, 'art, , art, music' takes the first 'art', skips the blank and stops
        // at index 2 with 'duplicate'. The field then holds 'art, music' and onChange gets
        // ['art'].
        setTyped(
          texts
            .slice(index)
            .map((one) => one.trim())
            .filter(Boolean)
            .join(', '),
        )
        setProblem(result.error)
        // A refused tag leaves `next` untouched, so comparing the arrays by identity tells whether
        // anything was added.
        if (next !== tags) onChange(next)
        return
      }
    }
    setTyped('')
    setProblem(null)
    if (next !== tags) onChange(next)
  }

  /** Phone keyboards report no keys, and a pasted text may contain several tags. */
  function type(text: string) {
    if (text.includes(',')) return add(text)
    setTyped(text)
    setProblem(null)
  }

  return (
    <SettingsBlock id="profile-tags" title={t('profile.tagsTitle')} description={t('profile.tagsHelp', { max: MAX })}>
      {tags.length > 0 && (
        <ul className="adm-tags" aria-label={t('profile.tagsTitle')}>
          {tags.map((tag) => (
            <li key={tag}>
              <Chip
                aria-label={t('profile.removeTag', { tag })}
                onRemove={() => onChange(tags.filter((one) => one !== tag))}
              >
                {tag}
              </Chip>
            </li>
          ))}
        </ul>
      )}
      <div className="adm-tag-entry">
        <Input
          ref={field}
          label={t('profile.addTag')}
          placeholder={t('profile.tagPlaceholder')}
          maxLength={PASTE_LENGTH}
          autoComplete="off"
          enterKeyHint="done"
          // A tag for which there was no room can still be removed from the field.
          disabled={isFull && !typed}
          value={typed}
          onChange={(event) => type(event.target.value)}
          onBlur={() => problem || add(typed)}
          onKeyDown={(event) => {
            // While an input method is composing, Enter belongs to it and must not add a
            // half-written tag. Otherwise the default is prevented, which keeps a typed comma out
            // of the field.
            if ((event.key !== 'Enter' && event.key !== ',') || isComposing(event)) return
            event.preventDefault()
            add(typed)
          }}
          error={shown && t(`profile.tagErrors.${shown}`, { max: shown === 'tooLong' ? LIMITS.tagLength : MAX })}
        />
        <Button variant="secondary" icon="plus" disabled={isFull || !typed.trim()} onClick={() => add(typed)}>
          {t('profile.add')}
        </Button>
      </div>
    </SettingsBlock>
  )
}
