/*
 * Lays out the friends page: a top bar, tabs with counts, the panel of the current tab and, where
 * there is room, an aside. One call of useRelatedPeople feeds the counts, the list and the aside,
 * so they are drawn from the same state. The current tab comes from the address, and both the tab
 * bar and the buttons of empty lists change it through one setter, whose new address brings the
 * new tab in the next render.
 */
import { Button, type TabItem, Tabs, Tooltip, Topbar } from '@kelva/ui'
import { PRIMARY_KEY, spokenShortcut } from '@kelva/ui/primaryKey'
import { useMemo } from 'react'
import { useSearchParams } from 'react-router'
import { asideModeFor, useRoomBreakpoint } from '../../../core/frame/layoutState'
import { openNewGroupDm } from '../../../core/frame/shellStores'
import {
  countRelationships,
  FRIENDS_TABS,
  type FriendsTab,
  normalizeFriendsTab,
} from '../../../core/people/relationships'
import { useRelatedPeople } from '../../../core/people/useRelatedPeople'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { NotificationBell } from '../../../shell/NotificationBell'
import { ActiveNowAside } from './ActiveNowAside'
import { AddFriendForm } from './AddFriendForm'
import { FriendsList } from './FriendsList'
import './friends.css'

/** The user's friends, friend requests in both directions, and blocked people. */
export function FriendsPage() {
  const { t } = useI18nNamespace('social')
  const people = useRelatedPeople()
  const { relationships, presences } = people
  // Counted from the relationships themselves, not from the searched list, so the numbers on the
  // tabs stay put while the user types.
  const counts = useMemo(() => countRelationships(relationships, presences), [relationships, presences])
  const { tab, setTab } = useTabInAddress()
  // In a mode other than inline the aside is not mounted at all, rather than hidden by styles.
  const hasRoomBeside = asideModeFor(useRoomBreakpoint(), 'desktop') === 'inline'

  // Order and labels follow FRIENDS_TABS. `add` opens a form, so it has an icon in place of a
  // count.
  const tabs = FRIENDS_TABS.map((value): TabItem<FriendsTab> => {
    const label = t(`friends.tabs.${value}`)
    if (value === 'add') return { value, label, icon: 'plus' }
    // Only incoming requests need an action from the user.
    if (value === 'pending') return { value, label, count: counts.incoming, quietCount: false }
    // The values that get here are `online`, `all` and `blocked`, each of which is also the name
    // of its count.
    return { value, label, count: counts[value], quietCount: true }
  })
  return (
    <>
      <main className="qv-panel qv-panel--content qv-main" aria-label={t('friends.title')}>
        <Topbar
          icon="friends"
          title={t('friends.title')}
          actions={
            <>
              <Tooltip content={t('dm.new')} keys={[PRIMARY_KEY, 'Shift', 'N']}>
                <Button
                  variant="secondary"
                  size="sm"
                  icon="plus"
                  aria-keyshortcuts={spokenShortcut('Shift+N')}
                  onClick={() => openNewGroupDm()}
                >
                  {t('dm.new')}
                </Button>
              </Tooltip>
              <NotificationBell />
            </>
          }
        />
        <div className="friends-tabs">
          <Tabs idPrefix="friends" label={t('friends.tabsLabel')} items={tabs} value={tab} onValueChange={setTab} />
        </div>
        <div
          // Each tab has its own search text.
          key={tab}
          id={`friends-panel-${tab}`}
          role="tabpanel"
          aria-labelledby={`friends-tab-${tab}`}
          className="friends-panel"
        >
          {tab === 'add' ? (
            <AddFriendForm />
          ) : (
            <FriendsList tab={tab} people={people} hasFriends={counts.all > 0} onShowTab={setTab} />
          )}
        </div>
      </main>
      {hasRoomBeside && <ActiveNowAside people={people} />}
    </>
  )
}

/**
 * Keeps the tab in the `tab` query parameter instead of in state, so a reload or a copied address
 * opens the same tab. What is read there may be missing or unknown text, so it goes through
 * normalizeFriendsTab first.
 */
function useTabInAddress() {
  const [query, setQuery] = useSearchParams()
  // The history entry is replaced, so going back leaves the page instead of stepping through the
  // tabs that were opened.
  const setTab = (tab: FriendsTab) =>
    setQuery(
      (current) => {
        // Works on a copy, so the current parameters are not mutated and those other than `tab`
        // are carried over.
        const next = new URLSearchParams(current)
        // The online tab is written as no parameter: from ?tab=pending&x=1 it leads to ?x=1, while
        // the blocked tab gives ?tab=blocked&x=1.
        if (tab === 'online') next.delete('tab')
        else next.set('tab', tab)
        return next
      },
      { replace: true },
    )
  return { tab: normalizeFriendsTab(query.get('tab')), setTab }
}
