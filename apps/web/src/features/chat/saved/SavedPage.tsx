/*
 * Lists the messages the user has saved, narrows them by a search text and lets each one be given
 * up or its note edited. The paged query feeds the rows, the search filters what has been loaded
 * so far, and body picks between skeletons, an error, cards and the empty states. Giving a message
 * up takes it out of the cached lists first and tells the server afterwards. The same skeleton
 * serves the first load and the loading of further pages.
 */
import { Button, EmptyState, Input, Skeleton, Topbar, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type ReactNode, useCallback, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { StatusPageLink } from '../../../core/routes/errorPages'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { formatShortAgo, useNow } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { NotificationBell } from '../../../shell/NotificationBell'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { type SavedItem, useSavedItems } from '../inbox/api'
import { InboxMessagePreview } from '../inbox/InboxMessagePreview'
import { inboxRows, refreshSavedLists, removeSavedItem } from '../inbox/inboxRows'
import { inboxChannelTitle, inboxPlaceText, messagePath } from '../inbox/places'
import { SavedNoteEditor } from './SavedNoteEditor'
import { setSaved } from './savedMessages'
import { matchesSaved } from './savedSearch'
import './saved.css'
import { recordRow } from '../../../shell/parts/recordRow'

/** The messages that the user keeps, with their notes. */
export function SavedPage() {
  const { t } = useTranslation('notifications')
  const locale = useLanguage()
  // One clock for the whole list, so that all ages are counted from the same moment.
  const now = useNow()
  const [search, setSearch] = useState('')
  const query = useSavedItems()
  const unsave = useUnsave()
  // The row type covers more than one tab, so the check on the tab narrows each row to a saved
  // item; rows of another kind would be dropped.
  const items = useMemo(
    () => inboxRows('saved', query.data).flatMap((row) => (row.tab === 'saved' ? [row.item] : [])),
    [query.data],
  )
  // Filters loaded items only, without asking the server. A blank search matches everything.
  const shown = useMemo(() => items.filter((item) => matchesSaved(item, search)), [items, search])

  // The order of the cases matters: loading, then failure, then cards, and the empty states last,
  // when it is certain that nothing more can come.
  function body(): ReactNode {
    if (query.isPending) return Array.from({ length: 3 }, (_, index) => <SavedSkeleton key={index} />)
    // A failure replaces the list only when there is nothing to show. If a later page fails, the
    // cards already loaded stay.
    if (query.isError && items.length === 0) {
      return (
        <EmptyState
          kind="server-error"
          action={
            <>
              <Button variant="secondary" onClick={() => void query.refetch()}>
                {t('errors.retry')}
              </Button>
              <StatusPageLink />
            </>
          }
        />
      )
    }
    if (shown.length > 0) {
      return shown.map((item) => (
        <SavedCard key={item.messageId} item={item} age={formatShortAgo(item.savedAt, now, locale)} onUnsave={unsave} />
      ))
    }
    // Matching messages may be on a page that has not been loaded yet.
    if (query.hasNextPage) return null
    // With all pages loaded, items left over here mean that the search excluded every one of them.
    // No items at all means that nothing is saved, whatever the search says.
    return items.length > 0 ? (
      <EmptyState kind="no-search-results" description={t('savedPage.noMatch')} />
    ) : (
      <EmptyState kind="no-saved-messages" description={t('inbox.empty.saved')} />
    )
  }

  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('savedPage.title')}>
      <Topbar
        icon="save"
        title={t('savedPage.title')}
        description={t('savedPage.intro')}
        actions={<NotificationBell />}
      />
      <div className="saved-page">
        <div className="saved-bar">
          <Input
            size="sm"
            icon="search"
            type="search"
            aria-label={t('savedPage.search')}
            placeholder={t('savedPage.search')}
            value={search}
            onChange={(event) => setSearch(event.target.value)}
          />
          {query.data && <span>{t('savedPage.count', { count: items.length })}</span>}
        </div>
        <div className="saved-list" aria-busy={query.isPending}>
          {body()}
          <LoadMore query={query} label={t('loadMore')} placeholder={<SavedSkeleton />} className="saved-more" />
        </div>
      </div>
    </main>
  )
}

/** Removes a message from the lists at once; a failure brings it back. */
function useUnsave() {
  const { t } = useTranslation('notifications')
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const queryClient = useQueryClient()
  return useCallback(
    async ({ messageId, message }: SavedItem) => {
      // Awaited before the request, so the card leaves the list without waiting for the server's
      // answer.
      await removeSavedItem(queryClient, messageId)
      try {
        // On failure this call puts back its own record of the message and rejects, which leads to
        // the catch below.
        await setSaved(messageId, message.channelId, false)
        toast({ id: 'saved-remove', tone: 'success', title: t('savedMsg.removed') })
      } catch (error) {
        // Shares its id with the success message, as both report the outcome of the same action.
        toast({ id: 'saved-remove', tone: 'error', title: errorText(error) })
        // The item was already cut from the cached lists, so they are loaded again to bring it
        // back. Nothing waits for that.
        void refreshSavedLists(queryClient)
      }
    },
    [queryClient, toast, errorText, t],
  )
}

interface SavedCardProps {
  item: SavedItem
  /** How long ago it was saved, in words. */
  age: string
  /**
   * Receives the whole item, because removal needs both the message's id and its channel. One
   * stable callback serves all cards.
   */
  onUnsave: (item: SavedItem) => void
}

/**
 * The age arrives as finished text instead of the current time, so a tick of the clock that leaves
 * the wording unchanged leaves this prop equal too.
 */
const SavedCard = recordRow(function SavedCard({ item, age, onUnsave }: SavedCardProps) {
  const { t } = useTranslation('notifications')
  const navigate = useNavigate()
  const { messageId, message, channel, community, note, savedAt } = item
  // The state belongs to the path and has to be handed to navigate along with it.
  const { path, state } = messagePath(message, channel)
  return (
    <article className="saved-card">
      <header>
        <span className="saved-place">
          <b className="qv-truncate">{community ? inboxPlaceText(item, t) : inboxChannelTitle(channel, t)}</b>
          <time dateTime={savedAt}>{t('savedPage.savedAt', { when: age })}</time>
        </span>
        <Button size="sm" variant="ghost" icon="save" onClick={() => onUnsave(item)}>
          {t('inbox.unsave')}
        </Button>
        <Button size="sm" variant="secondary" iconRight="chevron-right" onClick={() => navigate(path, { state })}>
          {t('inbox.jump')}
        </Button>
      </header>
      <InboxMessagePreview m={message} />
      <SavedNoteEditor messageId={messageId} channelId={message.channelId} note={note} />
    </article>
  )
})

/**
 * Hidden from assistive technology, since these shapes carry no content; on the first load the
 * list's aria-busy tells of the wait instead.
 */
function SavedSkeleton() {
  return (
    <div className="saved-card" aria-hidden="true">
      <Skeleton w="40%" h={14} />
      <div className="saved-skeleton">
        <Skeleton circle w={40} h={40} />
        <div>
          <Skeleton w="24%" h={12} />
          <Skeleton w="80%" h={12} />
        </div>
      </div>
    </div>
  )
}
