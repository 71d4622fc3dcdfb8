import type { ArenaListing, ArenaListingRequest } from '@kelva/contract/arena'
import { Avatar, Button, EmptyState, Modal, Spinner } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import type { MouseEvent } from 'react'
import { usePerson } from '../../../core/people/usePerson'
import { updateCachedData } from '../../../core/server/cachedData'
import { useAction } from '../../../shell/parts/useAction'
import { ArenaLoadError } from '../ArenaLoadError'
import { arenaKeys, invalidateArenaListings, listingApi, useListingRequests } from '../api'
import { useArenaText } from '../arenaText'
import './listings.css'

interface ListingRequestsModalProps {
  listing: ArenaListing
  onClose: () => void
}

/** Those who ask to join the user's team, each to be taken or not. */
export function ListingRequestsModal({ listing: { id }, onClose }: ListingRequestsModalProps) {
  const { t } = useArenaText()
  const queryClient = useQueryClient()
  const { isBusy, run } = useAction(t('loadError'))
  const { data, isError, refetch } = useListingRequests(id, true)

  const answer = ({ user }: ArenaListingRequest, accept: boolean) =>
    run(() => listingApi.answerRequest(id, user.id, accept), {
      done() {
        updateCachedData<{ requests: ArenaListingRequest[] }>(
          queryClient,
          { queryKey: arenaKeys.requests(id) },
          ({ requests }) => ({ requests: requests.filter((request) => request.user.id !== user.id) }),
        )
        return accept ? t('requests.accepted', { name: user.displayName }) : t('requests.rejected')
      },
      after: () => invalidateArenaListings(queryClient),
    })

  return (
    <Modal open onOpenChange={(open) => !open && onClose()} title={t('requests.title')}>
      {data && data.requests.length > 0 && (
        <ul className="arena-requests">
          {data.requests.map((request) => (
            <RequestRow
              key={request.user.id}
              request={request}
              isBusy={isBusy}
              onAnswer={(accept) => void answer(request, accept)}
            />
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
  request: ArenaListingRequest
  isBusy: boolean
  onAnswer: (accept: boolean) => void
}

function RequestRow({ request: { user, rankName, roleNames, hasMic }, isBusy, onAnswer }: RequestRowProps) {
  const { t } = useArenaText()
  const person = usePerson(user)
  const facts = [rankName ?? t('requests.noRank'), ...roleNames, t(hasMic ? 'requests.mic' : 'requests.noMic')]
  // The next person moves up to where the last one was answered; a double click must not answer both.
  const once = (accept: boolean) => (click: MouseEvent) => {
    if (click.detail < 2) onAnswer(accept)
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
