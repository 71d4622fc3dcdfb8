/*
 * Puts the inbox together: tabs, the list of entries and the preview of one of them. The tab lives
 * in the address and the chosen entry in state; the rows come from the tab's query, and the
 * selection is worked out from them on each render. The list reports a choice through
 * setChosenKey, which changes the preview beside it or, in a compact room, opens a sheet.
 */
import type { Snowflake } from '@kelva/contract/records'
import { INBOX_TABS, type InboxTab } from '@kelva/contract/tables'
import { type IconName, isCompactBreakpoint, joinClassNames, Sheet, Tabs, Topbar } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { useRoomBreakpoint } from '../../../core/frame/layoutState'
import { NotificationBell } from '../../../shell/NotificationBell'
import { NotificationPermissionBanner } from '../../../shell/NotificationPermissionBanner'
import { useInboxTab } from './api'
import { InboxList } from './InboxList'
import { InboxPreview, PreviewPlaceholder } from './InboxPreview'
import { inboxRows } from './inboxRows'
import './inbox.css'

const INBOX_TAB_ICONS: Readonly<Record<InboxTab, IconName>> = {
  mentions: 'mention',
  unread: 'messages',
  threads: 'thread',
  saved: 'save',
}

/**
 * The value comes from the address, where anything may stand; an unknown or absent tab makes the
 * page fall back to mentions.
 */
const isInboxTab = (value: string | null): value is InboxTab => INBOX_TABS.some((tab) => tab === value)

/** Unread messages as a list with a preview beside it; where there is no room the preview opens over the list. */
export function InboxPage() {
  const { t } = useTranslation('notifications')
  const [params, setParams] = useSearchParams()
  const wanted = params.get('tab')
  const tab = isInboxTab(wanted) ? wanted : 'mentions'
  const isCompact = isCompactBreakpoint(useRoomBreakpoint())
  const query = useInboxTab(tab)
  // Rows keep their identity until the data or the tab changes, which InboxList relies on to reuse
  // the content of its rows.
  const rows = useMemo(() => inboxRows(tab, query.data), [tab, query.data])
  const [chosenKey, setChosenKey] = useState<Snowflake | null>(null)
  // The key may outlive its entry. Once an entry leaves the list this is undefined, which closes
  // the sheet without any clean-up of chosenKey.
  const chosen = rows.find(({ key }) => key === chosenKey)
  // With no valid choice the first row counts as selected: with rows A, B and C and B chosen,
  // removing B selects A. It is undefined just when the list is empty.
  const selected = chosen ?? rows[0]

  function changeTab(next: InboxTab) {
    setChosenKey(null)
    // The default tab has no parameter. Replacing the history entry lets Back leave the inbox
    // instead of stepping through the tabs visited.
    setParams(next === 'mentions' ? {} : { tab: next }, { replace: true })
  }

  // The sheet depends on chosen and not on selected, or it would cover the list as soon as the
  // first row arrived. The keys matter too: a new tab mounts a new list, so its focus handling
  // does not take the change for a removed entry, and a new entry mounts a new preview, so no
  // state carries over from the one before.
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('inbox.title')}>
      <Topbar icon="inbox" title={t('inbox.title')} actions={<NotificationBell />} />
      <NotificationPermissionBanner className="inbox-notice" />
      <div className="inbox-tabs">
        <Tabs
          idPrefix="inbox"
          label={t('inbox.tabsLabel')}
          value={tab}
          onValueChange={changeTab}
          items={INBOX_TABS.map((value) => ({
            value,
            label: t(`inbox.tabs.${value}`),
            icon: INBOX_TAB_ICONS[value],
          }))}
        />
      </div>
      <div
        className={joinClassNames('inbox-split', isCompact && 'is-single')}
        role="tabpanel"
        id={`inbox-panel-${tab}`}
        aria-labelledby={`inbox-tab-${tab}`}
      >
        <InboxList key={tab} tab={tab} query={query} rows={rows} selectedKey={selected?.key} onSelect={setChosenKey} />
        {isCompact ? (
          <Sheet
            open={chosen !== undefined}
            onOpenChange={(open) => !open && setChosenKey(null)}
            title={t('inbox.previewLabel')}
            bodyClassName="inbox-sheet"
            size="tall"
          >
            {chosen && <InboxPreview key={chosen.key} row={chosen} />}
          </Sheet>
        ) : (
          <section className="inbox-preview" aria-label={t('inbox.previewLabel')}>
            {selected ? (
              <InboxPreview key={selected.key} row={selected} />
            ) : (
              <PreviewPlaceholder isLoading={query.isPending} />
            )}
          </section>
        )}
      </div>
    </main>
  )
}
