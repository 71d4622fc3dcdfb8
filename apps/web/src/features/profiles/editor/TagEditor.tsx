/*
 * Edits the profile's tags: chips to remove them, a field to type new ones and suggestions to
 * click. Tags and typed text both belong to the parent. Typed and suggested tags take the same
 * path through `add`, where `withTag` builds the new list.
 */
import { LIMITS } from '@kelva/contract/limits'
import { toLowerTr } from '@kelva/shared/folding'
import { Chip, Input, isComposing } from '@kelva/ui'
import { interestName, SUGGESTED_TAGS } from '../../../core/people/interests'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { withTag } from './profileDraft'

const MAX = LIMITS.profileTags

interface TagEditorProps {
  /**
   * Must not contain the same tag twice: the tag is the React key, and removal drops each equal
   * entry.
   */
  tags: string[]
  onChange: (tags: string[]) => void
  /** The tag that is being typed. */
  text: string
  onTextChange: (text: string) => void
}

export function TagEditor({ tags, onChange, text, onTextChange }: TagEditorProps) {
  const { t } = useI18nNamespace('profile')
  const { t: socialText } = useI18nNamespace('social')
  // Also true for a list that is already longer than the limit.
  const isFull = tags.length >= MAX
  const add = (tag: string) => {
    // Clicking a suggestion empties the field as well, so half-typed text is dropped.
    onTextChange('')
    onChange(withTag(tags, tag))
  }
  // Both sides are folded, so a tag typed in other letter case still hides its suggestion.
  const chosen = new Set(tags.map(toLowerTr))
  const suggestions = SUGGESTED_TAGS.filter((tag) => !chosen.has(toLowerTr(tag)))
  return (
    <div className="prof-tag-editor">
      {tags.length > 0 ? (
        <ul className="prof-tags" aria-label={t('tags.current', { count: tags.length, max: MAX })}>
          {tags.map((tag) => {
            // Only for display; removal compares the stored tag.
            const name = interestName(tag, socialText)
            return (
              <li key={tag}>
                <Chip
                  aria-label={t('tags.remove', { tag: name })}
                  onRemove={() => onChange(tags.filter((other) => other !== tag))}
                >
                  {name}
                </Chip>
              </li>
            )
          })}
        </ul>
      ) : (
        <p className="qv-t-sm qv-c-3">{t('tags.none')}</p>
      )}
      <Input
        label={t('tags.add')}
        maxLength={LIMITS.tagLength}
        autoComplete="off"
        disabled={isFull}
        placeholder={isFull ? t('tags.full', { max: MAX }) : t('tags.placeholder')}
        value={text}
        onChange={(event) => onTextChange(event.target.value)}
        onKeyDown={(event) => {
          // An Enter that confirms an input method's composition must not add the unfinished tag.
          if (event.key !== 'Enter' || isComposing(event)) return
          event.preventDefault()
          add(text)
        }}
      />
      <div role="group" aria-label={t('tags.suggestions')} className="prof-tags">
        {suggestions.map((tag) => (
          <Chip key={tag} icon="plus" disabled={isFull} onClick={() => add(tag)}>
            {interestName(tag, socialText)}
          </Chip>
        ))}
      </div>
    </div>
  )
}
