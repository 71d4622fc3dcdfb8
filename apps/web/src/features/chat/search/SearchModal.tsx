/*
 * Puts the search dialog together: the line and its filters on top, then scope and tabs, then the
 * results. The store holds the raw text, scope and tab, while the field hook turns the text into
 * suggestions and edits. Results follow a settled copy of the text, so the input reacts at once
 * and the requests come later. Suggestions have two places: under the field while a filter value
 * is typed, otherwise at the head of the results panel.
 */
import { Modal, Segmented, Tabs } from '@kelva/ui'
import { useIsFetching } from '@tanstack/react-query'
import { type SearchScope, type SearchTab, useSearchStore } from '../../../core/frame/shellStores'
import { useDebouncedValue } from '../../../core/hooks/useDebouncedValue'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { SearchField, SearchFilters, SearchSuggestions } from './SearchField'
import { SearchResults } from './SearchResults'
import { stripBareFilterKeys } from './searchFilters'
import { useSearchField } from './useSearchField'
import './search.css'

/**
 * The order here is the order of the tabs. The type check refuses an unknown tab but does not
 * notice one that is left out.
 */
const SEARCH_TABS = ['messages', 'people', 'communities', 'channels', 'files'] as const satisfies readonly SearchTab[]
const SCOPES = ['community', 'dms', 'all'] as const satisfies readonly SearchScope[]

/** Searches messages, people, communities, channels and files. Open while it is mounted. */
export function SearchModal() {
  const { t } = useI18nNamespace('search')
  const { query, communityId, tab, setOpen, setScope, setTab } = useSearchStore()
  // A stored scope of "community" without a community counts as "all". The store itself is not
  // changed, and the matching option is disabled below.
  const scope = useSearchStore((state) => (state.scope === 'community' && !state.communityId ? 'all' : state.scope))
  // Null for "dms" and "all" even if the store knows a community, so neither the suggestions nor
  // the results are narrowed to it.
  const searched = scope === 'community' ? communityId : null
  const field = useSearchField(searched)
  // Bare filters go before the delay: "turnuva from:" still gives "turnuva", so beginning a filter
  // leaves the searched line as it was.
  const line = useDebouncedValue(stripBareFilterKeys(query))
  // Matches by the first part of the key, whatever text or page follows. Suggestions use keys that
  // begin with "search-ac-", so loading them does not show as busy.
  const isBusy = useIsFetching({ queryKey: [`search-${tab}`] }) > 0

  return (
    <Modal
      open
      onOpenChange={setOpen}
      title={t('modal.title')}
      hideTitle
      size="lg"
      className="search-modal"
      losesText={false}
      onEscapeKeyDown={(event) => {
        // Escape ends the suggestions first, then the search.
        if (field.suggestions.length === 0) return
        event.preventDefault()
        field.dismiss()
      }}
    >
      <div className="search-head">
        <SearchField field={field} communityId={searched} isBusy={isBusy} />
        <SearchFilters field={field} />
        {field.token && <SearchSuggestions field={field} />}
      </div>
      <div className="search-controls">
        <Segmented
          label={t('scope.label')}
          value={scope}
          onValueChange={setScope}
          options={SCOPES.map((value) => ({
            value,
            label: t(`scope.${value}`),
            disabled: value === 'community' && !communityId,
          }))}
        />
        <Tabs
          variant="underline"
          idPrefix="search"
          label={t('tabs.label')}
          value={tab}
          onValueChange={setTab}
          items={SEARCH_TABS.map((value) => ({ value, label: t(`tabs.${value}`) }))}
        />
      </div>
      <div
        role="tabpanel"
        id={`search-panel-${tab}`}
        aria-labelledby={`search-tab-${tab}`}
        aria-busy={isBusy}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll what has the focus
        tabIndex={0}
        className="search-results"
      >
        {!field.token && <SearchSuggestions field={field} />}
        <SearchResults
          line={line}
          tab={tab}
          scope={searched ? `community:${searched}` : scope}
          communityId={searched}
        />
      </div>
    </Modal>
  )
}
