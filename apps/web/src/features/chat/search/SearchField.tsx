/*
 * Draws the search line as a combobox, the list of suggestions for it, and the row of filter chips
 * with a menu for adding one. All three work on one field object handed in by the parent, which
 * holds the text, the suggestions and the active index, so they keep no state of their own.
 * Typing, picking and removing go out through the field's callbacks, and the new text comes back
 * as props. The field and the list are separate elements joined by a shared id, so both must be
 * given the same field object.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Autocomplete, autocompleteOptionId, Button, Chip, IconButton, Input, Menu, Spinner } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { SEARCH_FILTER_KEYS, type SearchChip, searchChips } from './searchFilters'
import type { SearchKeyword } from './searchQuery'
import type { SearchField as Field } from './useSearchField'

/**
 * The input names this id in aria-controls and derives the active option's id from it, so the list
 * has to be rendered under the same one.
 */
const LIST_ID = 'search-autocomplete'
const HINT_ID = 'search-syntax-hint'
/**
 * Keywords left out here, such as "has" or "before", fall back to the "command" look, as does the
 * list shown when no filter is being typed.
 */
const LIST_VARIANTS: Readonly<Partial<Record<SearchKeyword, string>>> = {
  from: 'people',
  mentions: 'people',
  in: 'channel',
}

interface SearchFieldProps {
  field: Field
  /** The community that is searched, if one is. */
  communityId: Snowflake | null
  isBusy: boolean
}

/** The search line. Its suggestions are rendered separately, so that the filters between them can be reached. */
export function SearchField({ field, communityId, isBusy }: SearchFieldProps) {
  const { t } = useI18nNamespace('search')
  // Undefined when no community is searched or the store does not hold it; the placeholder then
  // goes without a name.
  const community = useGatewayStore((state) => (communityId ? state.communities[communityId]?.name : undefined))
  const { query, suggestions, active } = field
  // Decides the ARIA links as well: with no suggestions the list renders nothing, so aria-controls
  // and aria-activedescendant must not point to it.
  const isOpen = suggestions.length > 0
  return (
    <div className="search-line">
      <Input
        ref={field.input}
        role="combobox"
        icon="search"
        value={query}
        placeholder={community ? t('modal.placeholderIn', { name: community }) : t('modal.placeholder')}
        aria-label={t('modal.inputLabel')}
        aria-describedby={HINT_ID}
        aria-autocomplete="list"
        aria-expanded={isOpen}
        aria-controls={isOpen ? LIST_ID : undefined}
        aria-activedescendant={isOpen ? autocompleteOptionId(LIST_ID, active) : undefined}
        autoFocus
        autoComplete="off"
        spellCheck={false}
        enterKeyHint="search"
        onChange={(event) => field.onChange(event.target)}
        onSelect={(event) => field.onSelect(event.currentTarget)}
        onBlur={field.onBlur}
        onKeyDown={field.onKeyDown}
        trailing={
          <>
            {isBusy && <Spinner size={16} />}
            {query && <IconButton size="sm" icon="close" label={t('modal.clear')} onClick={field.clear} />}
          </>
        }
      />
      <p id={HINT_ID} className="qv-sr">
        {t('modal.syntaxHint')}
      </p>
    </div>
  )
}

/** The list that belongs to the field. It floats over the results, but the words that begin a filter are part of them. */
export function SearchSuggestions({ field }: { field: Field }) {
  const { t } = useI18nNamespace('search')
  // A token means that a filter's value is being typed, so the list offers values and is labelled
  // by that filter. Without one it offers words under the general filter label.
  const { suggestions, active, token } = field
  if (suggestions.length === 0) return null
  return (
    <Autocomplete
      id={LIST_ID}
      className={token ? 'search-suggestions' : 'search-words'}
      items={suggestions}
      activeIndex={active}
      onActiveIndexChange={field.setActive}
      onSelect={field.pick}
      label={token ? t(`filters.${token.key}.label`) : t('modal.filters')}
      variant={(token && LIST_VARIANTS[token.key]) ?? 'command'}
    />
  )
}

/**
 * Gives a chip its translated filter name and a readable value: key "in" with value "genel" ends
 * in ": #genel".
 */
function chipLabel(t: TFunction, { key, value }: SearchChip): string {
  const shown = {
    from: `@${value}`,
    mentions: `@${value}`,
    in: `#${value}`,
    has: t(`has.${value}`),
    pinned: t(`pinned.${value}`),
  }
  // Dates have no entry in the table, so "before", "after" and "during" show their value as it
  // stands.
  return `${t(`filters.${key}.label`)}: ${key in shown ? shown[key as keyof typeof shown] : value}`
}

/** The filters of the line, each to be taken away, and the menu that begins another. */
export function SearchFilters({ field }: { field: Field }) {
  const { t } = useI18nNamespace('search')
  return (
    <div className="search-filters" role="group" aria-label={t('modal.activeFilters')}>
      {searchChips(field.query).chips.map((chip) => {
        // Used twice: as the visible text, which may be truncated, and in full within the
        // accessible name for removal.
        const label = chipLabel(t, chip)
        return (
          <Chip
            key={`${chip.key}:${chip.value}`}
            selected
            aria-label={t('modal.removeFilter', { label })}
            onRemove={() => field.removeChip(chip)}
          >
            <span className="qv-truncate">{label}</span>
          </Chip>
        )
      })}
      <Menu
        align="start"
        label={t('modal.addFilter')}
        items={SEARCH_FILTER_KEYS.map((key) => ({
          id: key,
          label: t(`filters.${key}.label`),
          meta: `${key}:`,
          onSelect: () => field.appendFilter(key),
        }))}
      >
        <Button variant="ghost" size="sm" icon="filter">
          {t('modal.addFilter')}
        </Button>
      </Menu>
    </div>
  )
}
