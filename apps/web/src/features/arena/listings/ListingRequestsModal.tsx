/*
 * Shows who asks to join one listing and sends the user's yes or no for each. The dialog reads the
 * requests through a cached query and shows the list, an empty state, a load error or a spinner.
 * Each row sends its own answer; once that is done, the person is taken out of the cached list,
 * which makes the row disappear, and the arena's listing data is invalidated.
 */
import type { ArenaListing, ArenaListingRequest } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, Button, EmptyState, Modal, Spinner } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import type { MouseEvent } from 'react'
import { usePerson } from '../../../core/people/usePerson'
import { updateCachedData } from '../../../core/server/cachedData'
import { ArenaLoadError } from '../ArenaLoadError'
import { arenaKeys, invalidateArenaListings, listingApi, useListingRequests } from '../api'
import { useArenaText } from '../arenaText'
import { useArenaAction } from '../refusals'
import './listings.css'

interface ListingRequestsModalProps {
  listing: ArenaListing
  onClose: () => void
}

/** Those who ask to join the user's team, each to be taken or not. */
export function ListingRequestsModal({ listing: { id }, onClose }: ListingRequestsModalProps) {
  const { t } = useArenaText()
  // Data goes before the error: if a later read fails, the list already loaded stays, and the load
  // error appears only when there has been no data at all.
  const { data, isError, refetch } = useListingRequests(id, true)
  return (
    <Modal open onOpenChange={(open) => !open && onClose()} title={t('requests.title')}>
      {data && data.requests.length > 0 && (
        <ul className="arena-requests">
          {data.requests.map((request) => (
            <RequestRow key={request.user.id} listingId={id} request={request} />
          ))}
        </ul>
      )}
      {data?.requests.length === 0 && (
        <EmptyState kind="no-friends" size={120} headingLevel={3} title={t('requests.empty')} description={null} />
      )}
      {!data && isError && <ArenaLoadError onRetry={refetch} />}
      {!data && !isError && (
        <div className="arena-requests-wait">
          <Spinner size={24} label={t('loading')} />
        </div>
      )}
    </Modal>
  )
}

interface RequestRowProps {
  listingId: Snowflake
  request: ArenaListingRequest
}

function RequestRow({ listingId, request: { user, rankName, roleNames, hasMic } }: RequestRowProps) {
  const { t } = useArenaText()
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const person = usePerson(user)
  // Joined into one line below the name. Someone without a rank but with two roles gets four
  // parts: the no-rank text, both roles and the microphone text.
  const facts = [rankName ?? t('requests.noRank'), ...roleNames, t(hasMic ? 'requests.mic' : 'requests.noMic')]

  const answer = (accept: boolean) =>
    run(() => listingApi.answerRequest(listingId, user.id, accept), {
      done() {
        // Removes the answered person without waiting for a new read. The filter goes by user id,
        // which is also the row's key, so the other rows keep their state.
        updateCachedData<{ requests: ArenaListingRequest[] }>(
          queryClient,
          { queryKey: arenaKeys.requests(listingId) },
          ({ requests }) => ({ requests: requests.filter((request) => request.user.id !== user.id) }),
        )
        return accept ? t('requests.accepted', { name: user.displayName }) : t('requests.rejected')
      },
      // Covers this list too, since its key begins with the requests prefix, along with the
      // listings and the catalog.
      after: () => invalidateArenaListings(queryClient),
    })
  // The next person moves up to where the last one was answered; a double click must not answer both.
  const once = (accept: boolean) => (click: MouseEvent) => {
    // The click's detail counts quick successive clicks: 1 passes, 2 is ignored, and 0, which a
    // keyboard press gives, passes too. isBusy cannot do this, as it belongs to one row and the
    // next row has its own.
    if (click.detail < 2) void answer(accept)
  }
  return (
    <li className="arena-request">
      <Avatar person={person} size={40} decorative />
      <div className="arena-request-text">
        <div className="qv-t-label qv-truncate">{person.name}</div>
        <div className="qv-t-sm qv-c-3">{facts.join(' · ')}</div>
      </div>
      <div className="arena-request-answers" role="group" aria-label={person.name}>
        <Button size="sm" variant="ghost" disabled={isBusy} onClick={once(false)}>
          {t('requests.reject')}
        </Button>
        <Button size="sm" disabled={isBusy} onClick={once(true)}>
          {t('requests.accept')}
        </Button>
      </div>
    </li>
  )
}
