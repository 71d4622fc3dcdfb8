import { ARENA_LIMITS, type ArenaCatalog, type ArenaGame, type ArenaMode } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import { Chip, Segmented, SelectField, Switch } from '@kelva/ui'
import { type ReactNode, type Ref, useId } from 'react'
import { useArenaText } from '../arenaText'
import { useGameChoices } from '../useGameChoices'
import { isRankRequired, matchRange, type SearchForm } from './searchForm'

const SWITCHES = ['mic', 'trust', 'turkish'] as const

interface SearchFieldsProps {
  catalog: ArenaCatalog
  game: ArenaGame
  form: SearchForm
  disabled: boolean
  rankField: Ref<HTMLSelectElement>
  /** Somebody wants to search without the rank that the mode needs. */
  asksRank: boolean
  onChange: (change: Partial<SearchForm>) => void
}

export function SearchFields(props: SearchFieldsProps) {
  const { catalog, game, form, disabled, onChange } = props
  const { t } = useArenaText()
  const { modes, sizes, regions } = useGameChoices(catalog, game)
  return (
    <fieldset className="arena-search" disabled={disabled}>
      <Choice label={t('settings.mode')}>
        <Segmented<ArenaMode>
          label={t('settings.mode')}
          options={modes}
          value={form.mode}
          onValueChange={(mode) => onChange({ mode })}
        />
      </Choice>
      {game.ranks.length > 0 && <RankField {...props} />}
      <Choice label={t('settings.roles')}>
        {game.roles.length > 0 ? (
          <RoleChips
            roles={game.roles}
            chosen={form.roleIds}
            disabled={disabled}
            onChange={(roleIds) => onChange({ roleIds })}
          />
        ) : (
          <p className="arena-field-help">{t('settings.noRoles')}</p>
        )}
      </Choice>
      <Choice label={t('settings.size')}>
        <Segmented
          label={t('settings.size')}
          options={sizes}
          value={String(form.teamSize)}
          onValueChange={(size) => onChange({ teamSize: Number(size) })}
        />
      </Choice>
      {regions.length > 1 && (
        <Choice label={t('settings.region')}>
          <Segmented
            label={t('settings.region')}
            options={regions}
            value={form.region}
            onValueChange={(region) => onChange({ region })}
          />
        </Choice>
      )}
      <div className="arena-switches">
        {SWITCHES.map((name) => (
          <SwitchRow
            key={name}
            label={t(`settings.${name}`)}
            checked={form[name]}
            onChange={(checked) => onChange({ [name]: checked })}
          />
        ))}
      </div>
    </fieldset>
  )
}

function Choice({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className="arena-field">
      {/* The control carries the same name. */}
      <span className="qv-t-label" aria-hidden="true">
        {label}
      </span>
      {children}
    </div>
  )
}

function RankField({ game, form, rankField, asksRank, onChange }: SearchFieldsProps) {
  const { t } = useArenaText()
  const isRankNeeded = isRankRequired(game, form)
  const range = matchRange(game, form.rankId)
  return (
    <SelectField
      ref={rankField}
      label={t('settings.rank')}
      error={asksRank && isRankNeeded && form.rankId === null && t('settings.rankNeeded')}
      help={isRankNeeded ? range && t('settings.range', range) : t('settings.rangeAny')}
      value={form.rankId ?? ''}
      onChange={(event) => onChange({ rankId: event.target.value || null })}
    >
      <option value="">{t('settings.rankNone')}</option>
      {game.ranks.map(({ id, name }) => (
        <option key={id} value={id}>
          {name}
        </option>
      ))}
    </SelectField>
  )
}

interface RoleChipsProps {
  roles: ArenaGame['roles']
  chosen: readonly Snowflake[]
  disabled: boolean
  onChange: (roleIds: Snowflake[]) => void
}

function RoleChips({ roles, chosen, disabled, onChange }: RoleChipsProps) {
  const { t } = useArenaText()
  function toggle(id: Snowflake) {
    if (chosen.includes(id)) onChange(chosen.filter((other) => other !== id))
    else if (chosen.length < ARENA_LIMITS.profileRolesMax) onChange([...chosen, id])
  }
  return (
    <div role="group" aria-label={t('settings.roles')} className="arena-roles">
      {roles.map(({ id, name }) => (
        <Chip key={id} selected={chosen.includes(id)} disabled={disabled} onClick={() => toggle(id)}>
          {name}
        </Chip>
      ))}
    </div>
  )
}

interface SwitchRowProps {
  label: string
  checked: boolean
  onChange: (checked: boolean) => void
}

function SwitchRow({ label, checked, onChange }: SwitchRowProps) {
  const id = useId()
  return (
    <div className="arena-switch">
      <label htmlFor={id}>{label}</label>
      <Switch id={id} label={label} checked={checked} onCheckedChange={onChange} />
    </div>
  )
}
