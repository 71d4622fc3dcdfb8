/*
 * Looks up communities by the typed text and gives each result a button that passes its id to
 * onAdd. The search text is the panel's own state, while the picked ids come from the caller, so
 * an added community comes back through picked and turns its own button off. The same ids decide
 * when the showcase is full, which disables the add buttons but leaves the search working.
 */
import type { Snowflake } from '@kelva/contract/records'
import { SHOWCASE_MAX } from '@kelva/contract/staff/settings'
import { Badge, Button, Input } from '@kelva/ui'
import { useState } from 'react'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import { useStaffCommunities } from '../communities/api'
import { StaffPanel, useStaffI18n } from '../kit'
import { CommunityLine } from './CommunityLine'
import '../kit/staffLists.css'
import './showcase.css'

const SEARCH_MAX = 100

interface AddCommunityPanelProps {
  /**
   * Read here for two things: its length against SHOWCASE_MAX, and whether a result is already in
   * it.
   */
  picked: readonly Snowflake[]
  onAdd: (id: Snowflake) => void
}

/** Finds communities that Discover lists, the largest first. */
export function AddCommunityPanel({ picked, onAdd }: AddCommunityPanelProps) {
  const { t } = useStaffI18n()
  const [search, setSearch] = useState('')
  // The query gets the trimmed text and the field keeps the raw one, so a space typed between two
  // words stays visible but does not start a different search by itself.
  const query = useStaffCommunities({ q: search.trim(), filter: 'discoverable', sort: 'members' })
  // Takes the first page of the answer and then drops blocked and suspended communities, so fewer
  // rows than the page holds can appear. Before any data arrives this is an empty list.
  const found = query.data?.pages[0]?.items.filter((one) => !one.discoveryBlocked && !one.suspended) ?? []
  // Uses >= because the draft can hold more than the maximum after two people add at the same
  // time; with 7 of 6 it must still count as full.
  const isFull = picked.length >= SHOWCASE_MAX
  return (
    <StaffPanel title={t('showcase.add')}>
      <Input
        icon="search"
        type="search"
        label={t('showcase.search')}
        placeholder={t('communities.searchPlaceholder')}
        value={search}
        maxLength={SEARCH_MAX}
        autoComplete="off"
        spellCheck={false}
        data-testid="showcase-search"
        onChange={(event) => setSearch(event.target.value)}
      />
      {isFull && <p className="qv-t-caption qv-c-3">{t('showcase.full', { max: SHOWCASE_MAX })}</p>}
      {query.error && <LoadErrorCallout error={query.error} onRetry={query.refetch} />}
      {query.isPending && <SettingsSkeleton rows={3} />}
      {!query.isPending && found.length === 0 && <p className="qv-t-sm qv-c-3">{t('showcase.noResults')}</p>}
      {found.length > 0 && (
        <ul className="staff-lines">
          {found.map((community) => (
            <li key={community.id} className="staff-pick">
              <CommunityLine community={community} />
              {community.verified && <Badge tone="accent">{t('communities.verified')}</Badge>}
              <AddButton
                isPicked={picked.includes(community.id)}
                isFull={isFull}
                name={community.name}
                onAdd={() => onAdd(community.id)}
              />
            </li>
          ))}
        </ul>
      )}
    </StaffPanel>
  )
}

interface AddButtonProps {
  name: string
  isPicked: boolean
  isFull: boolean
  onAdd: () => void
}

function AddButton({ name, isPicked, isFull, onAdd }: AddButtonProps) {
  const { t } = useStaffI18n()
  // Being picked goes before being full: a community in a full showcase still reads as added. The
  // same text starts the aria-label, followed by the name, which tells the equal buttons of the
  // rows apart.
  const text = t(isPicked ? 'showcase.added' : 'showcase.addButton')
  return (
    <Button size="sm" variant="secondary" aria-label={`${text}: ${name}`} disabled={isPicked || isFull} onClick={onAdd}>
      {text}
    </Button>
  )
}
