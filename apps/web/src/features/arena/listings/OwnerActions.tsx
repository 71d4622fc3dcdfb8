import { Button, IconButton, Menu } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { invalidateArenaListings, listingApi } from '../api'
import { useArenaText } from '../arenaText'
import { useArenaAction } from '../refusals'
import { ListingRequestsModal } from './ListingRequestsModal'
import type { ListingRowProps } from './ListingRow'

/** The owner's buttons: opening the team, answering requests to join, and changing or ending the time. */
export function OwnerActions({ listing, onRoom }: Omit<ListingRowProps, 'game'>) {
  const { t } = useArenaText()
  const queryClient = useQueryClient()
  const { isBusy, run } = useArenaAction()
  const [showsRequests, setShowsRequests] = useState(false)
  const { sessionId, mine } = listing

  const change = (action: 'extend' | 'close') =>
    run(() => listingApi.change(listing.id, action), {
      done: t(action === 'extend' ? 'listings.extended' : 'listings.closed'),
      after: () => invalidateArenaListings(queryClient),
    })

  return (
    <>
      {sessionId && (
        <Button size="sm" variant="secondary" icon="voice-channel" onClick={() => onRoom(sessionId)}>
          {t('listings.goRoom')}
        </Button>
      )}
      <Button size="sm" variant={mine.pendingRequests > 0 ? 'primary' : 'ghost'} onClick={() => setShowsRequests(true)}>
        {mine.pendingRequests > 0 ? t('listings.requests', { count: mine.pendingRequests }) : t('listings.noRequests')}
      </Button>
      <Menu
        label={t('listings.yours')}
        align="end"
        items={[
          {
            id: 'extend',
            icon: 'clock',
            label: t('listings.extend'),
            disabled: isBusy || mine.extensionsLeft === 0,
            onSelect: () => void change('extend'),
          },
          {
            id: 'close',
            icon: 'close',
            label: t('listings.close'),
            danger: true,
            disabled: isBusy,
            onSelect: () => void change('close'),
          },
        ]}
      >
        <IconButton size="sm" icon="more" label={t('listings.yours')} />
      </Menu>
      {showsRequests && <ListingRequestsModal listing={listing} onClose={() => setShowsRequests(false)} />}
    </>
  )
}
