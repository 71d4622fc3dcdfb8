import type { CodedLabel, RatingForm, TeammateRating } from '@kelva/contract/arena'
import { textIn } from '@kelva/contract/localizedText'
import { Avatar, Button, Chip } from '@kelva/ui'
import { openReport } from '../../../core/frame/shellStores'
import { usePerson } from '../../../core/people/usePerson'
import { useArenaText } from '../arenaText'
import { answered, toggleReason, toggleTag } from './ratingDraft'

interface TeammateRowProps {
  form: Pick<RatingForm, 'tags' | 'reasons'>
  member: RatingForm['members'][number]
  /** Absent until the user has answered. */
  rating: TeammateRating | undefined
  disabled: boolean
  onChange: (rating: TeammateRating) => void
}

/** One teammate, the question about them, and what goes with its answer. */
export function TeammateRow({ form, member: { user, roleName }, rating, disabled, onChange }: TeammateRowProps) {
  const { t } = useArenaText()
  const person = usePerson(user)
  const { name } = person
  const chips = (offered: readonly CodedLabel[], chosen: readonly string[], toggle: typeof toggleTag) => (
    <CodeChips
      offered={offered}
      chosen={chosen}
      disabled={disabled}
      onToggle={(code) => rating && onChange(toggle(rating, code))}
    />
  )
  return (
    <li>
      <div className="arena-rating-person">
        <Avatar person={person} size={44} decorative />
        <div>
          <b className="qv-truncate">{name}</b>
          <span className="qv-t-caption qv-c-3 qv-truncate">{roleName || t('session.roleNone')}</span>
        </div>
      </div>
      <div role="group" aria-label={t('rating.question', { name })} className="arena-rating-choices">
        <Button
          size="sm"
          variant={rating ? (rating.rematch ? 'accent-soft' : 'ghost') : 'secondary'}
          icon={rating?.rematch ? 'check' : undefined}
          aria-pressed={rating?.rematch === true}
          disabled={disabled}
          onClick={() => onChange(answered(true))}
        >
          {t('rating.yes')}
        </Button>
        <Button
          size="sm"
          variant={rating ? (rating.rematch ? 'ghost' : 'danger-ghost') : 'secondary'}
          icon={rating?.rematch === false ? 'close' : undefined}
          aria-pressed={rating?.rematch === false}
          disabled={disabled}
          onClick={() => onChange(answered(false))}
        >
          {t('rating.no')}
        </Button>
      </div>
      {rating?.rematch && (
        <div role="group" aria-label={t('rating.tags')} className="arena-rating-codes">
          {chips(form.tags, rating.tagCodes, toggleTag)}
        </div>
      )}
      {rating?.rematch === false && (
        <div role="group" aria-label={t('rating.why')} className="arena-rating-codes">
          <span className="qv-t-caption qv-c-2">
            {t('rating.why')} {rating.reasonCodes.length === 0 && t('rating.whyNeeded')}
          </span>
          {chips(form.reasons, rating.reasonCodes, toggleReason)}
          <Button
            size="sm"
            variant="danger-ghost"
            icon="report"
            onClick={() => openReport({ kind: 'user', user, communityId: null })}
          >
            {t('rating.report')}
          </Button>
        </div>
      )}
    </li>
  )
}

interface CodeChipsProps {
  offered: readonly CodedLabel[]
  chosen: readonly string[]
  disabled: boolean
  onToggle: (code: string) => void
}

function CodeChips({ offered, chosen, disabled, onToggle }: CodeChipsProps) {
  const { lang } = useArenaText()
  return offered.map(({ code, label }) => (
    <Chip key={code} selected={chosen.includes(code)} disabled={disabled} onClick={() => onToggle(code)}>
      {textIn(label, lang)}
    </Chip>
  ))
}
