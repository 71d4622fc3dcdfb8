/*
 * Shows the people of one friends tab as headed sections of rows under a search field.
 * Relationships and users are grouped into buckets with the search text, the tab names the buckets
 * that become sections, and sections without entries are dropped, so no heading stands above an
 * empty list. When no section is left, an empty state chosen from the search, the tab and
 * `hasFriends` takes their place. The search text is local state and is lost when the list
 * unmounts.
 */
import { Button, EmptyState, Input, NearRows } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { type FriendEntry, groupRelationships, onlineAmong } from '../../../core/people/friendLists'
import type { FriendsTab } from '../../../core/people/relationships'
import type { RelatedPeople } from '../../../core/people/useRelatedPeople'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { FriendRow } from './FriendRow'

type ListTab = Exclude<FriendsTab, 'add'>

/**
 * The sections of each tab in the order they are shown. `satisfies` makes a forgotten tab a type
 * error, while `as const` keeps the literal names from which SectionName is built.
 */
const SECTIONS = {
  online: ['online'],
  all: ['all'],
  pending: ['incoming', 'outgoing'],
  blocked: ['blocked'],
} as const satisfies Record<ListTab, unknown>

type SectionName = (typeof SECTIONS)[ListTab][number]

/** Enough rows for the highest window. */
const OPENING_ROWS = 30
const EMPTY_SIZE = 150

interface FriendsListProps {
  tab: ListTab
  people: RelatedPeople
  /**
   * Tells an empty online tab apart: with friends it points to the tab with all of them, without
   * friends it offers to add one.
   */
  hasFriends: boolean
  onShowTab: (tab: FriendsTab) => void
}

/** The people of a tab, with a search field. */
export function FriendsList({ tab, people, hasFriends, onShowTab }: FriendsListProps) {
  const { t } = useI18nNamespace('social')
  const { relationships, users, presences } = people
  const [search, setSearch] = useState('')
  // Presences are not an input here, so somebody coming online reuses the buckets and only the
  // online section is worked out again.
  const buckets = useMemo(() => groupRelationships(relationships, users, search), [relationships, users, search])
  // There is no bucket for `online`. It is narrowed from `all`, which was grouped with the same
  // search text.
  const entriesOf = (section: SectionName) =>
    section === 'online' ? onlineAmong(buckets.all, presences) : buckets[section]
  // With no incoming and two outgoing requests, the pending tab keeps just the outgoing section.
  const sections = SECTIONS[tab]
    .map((section) => ({ section, entries: entriesOf(section) }))
    .filter(({ entries }) => entries.length > 0)
  return (
    <>
      <Input
        type="search"
        size="sm"
        icon="search"
        placeholder={t('friends.search')}
        aria-label={t('friends.search')}
        value={search}
        onChange={(event) => {
          setSearch(event.target.value)
          // The rows are remounted for the new text, so the tab panel around the field goes back
          // to its top as well. Outside a tab panel nothing is scrolled.
          event.target.closest('[role="tabpanel"]')?.scrollTo(0, 0)
        }}
      />
      {sections.length === 0 && (
        <NobodyHere tab={tab} search={search.trim()} hasFriends={hasFriends} onShowTab={onShowTab} />
      )}
      {sections.map(({ section, entries }) => (
        // A new search starts at the top of the list.
        <Section key={`${section} ${search}`} section={section} entries={entries} presences={presences} />
      ))}
    </>
  )
}

interface SectionProps extends Pick<RelatedPeople, 'presences'> {
  section: SectionName
  entries: readonly FriendEntry[]
}

/**
 * The heading and `listSize` use the length of the whole list, not the number of rows NearRows has
 * rendered, and positions count from 1.
 */
function Section({ section, entries, presences }: SectionProps) {
  const { t } = useI18nNamespace('social')
  const headingId = `friends-${section}`
  return (
    <section>
      <h2 id={headingId} className="friends-head">
        {t('friends.sectionHead', { label: t(`friends.sections.${section}`), count: entries.length })}
      </h2>
      <div className="friends-rows" role="list" aria-labelledby={headingId}>
        <NearRows
          items={entries}
          itemKey={({ user }) => user.id}
          opening={OPENING_ROWS}
          renderItem={(entry, index) => (
            <FriendRow
              key={entry.user.id}
              user={entry.user}
              type={entry.type}
              presence={presences[entry.user.id]}
              mutualCommunityCount={entry.mutualCommunityCount}
              position={index + 1}
              listSize={entries.length}
            />
          )}
        />
      </div>
    </section>
  )
}

interface NobodyHereProps extends Pick<FriendsListProps, 'tab' | 'hasFriends' | 'onShowTab'> {
  search: string
}

function NobodyHere({ tab, search, hasFriends, onShowTab }: NobodyHereProps) {
  const { t } = useI18nNamespace('social')
  // Comes before the tab is looked at, so a search without matches is not answered with a text
  // about having no friends. The text arrives trimmed, so spaces alone count as no search.
  if (search) {
    return (
      <EmptyState
        kind="no-search-results"
        size={EMPTY_SIZE}
        title={t('friends.empty.search')}
        description={t('friends.empty.searchBody', { query: search })}
      />
    )
  }
  // Without friends the online tab falls through to the last state, which offers to add somebody.
  if (tab === 'online' && hasFriends) {
    return (
      <EmptyState
        kind="no-online-members"
        size={EMPTY_SIZE}
        title={t('friends.empty.online')}
        description={t('friends.empty.onlineBody')}
        action={
          <Button variant="secondary" onClick={() => onShowTab('all')}>
            {t('friends.empty.seeAll')}
          </Button>
        }
      />
    )
  }
  // `online` and `all` share the texts of `none`. For `pending` the keys become
  // friends.empty.pending and friends.empty.pendingBody.
  const text = tab === 'pending' || tab === 'blocked' ? tab : 'none'
  return (
    <EmptyState
      kind="no-friends"
      size={EMPTY_SIZE}
      title={t(`friends.empty.${text}`)}
      description={t(`friends.empty.${text}Body`)}
      action={
        tab !== 'blocked' && (
          <Button icon="friends" onClick={() => onShowTab('add')}>
            {t('friends.addFriend')}
          </Button>
        )
      }
    />
  )
}
