import type { ArenaGame } from '@kelva/contract/arena'
import { SelectField } from '@kelva/ui'
import { useArenaText } from '../arenaText'
import type { ListingDraft } from './listingDraft'

interface RankRangeProps {
  ranks: ArenaGame['ranks']
  draft: Pick<ListingDraft, 'rankMin' | 'rankMax'>
  onChange: (changes: Partial<ListingDraft>) => void
}

const rankOf = (value: string) => (value ? Number(value) : null)

/** Between which ranks players are looked for; either end may stay open. */
export function RankRange({ ranks, draft: { rankMin, rankMax }, onChange }: RankRangeProps) {
  const { t } = useArenaText()
  return (
    <div className="arena-create-ranks">
      <SelectField
        label={t('create.rankMin')}
        value={rankMin ?? ''}
        onChange={({ target }) => onChange({ rankMin: rankOf(target.value) })}
      >
        <option value="">{t('create.any')}</option>
        {ranks.map(({ id, name, rankIndex }) => (
          <option key={id} value={rankIndex}>
            {name}
          </option>
        ))}
      </SelectField>
      <SelectField
        label={t('create.rankMax')}
        value={rankMax ?? ''}
        onChange={({ target }) => onChange({ rankMax: rankOf(target.value) })}
      >
        <option value="">{t('create.any')}</option>
        {ranks.map(({ id, name, rankIndex }) => {
          const isTooLow = rankMin !== null && rankIndex < rankMin
          // One that was chosen before the lowest rose above it stays in sight, since it is what will be sent.
          if (isTooLow && rankIndex !== rankMax) return null
          return (
            <option key={id} value={rankIndex} hidden={isTooLow}>
              {name}
            </option>
          )
        })}
      </SelectField>
    </div>
  )
}
