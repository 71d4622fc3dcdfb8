/*
 * Shows the bans of a community, narrows them by typed text and lifts one after a confirmation.
 * The pages of the query are flattened into one array, which BanList filters and draws. Pressing
 * the button in a row only stores that ban in the section's state. This mounts LiftDialog, which
 * sends the request and then reports back so that the section can place the focus and the toast
 * can appear.
 */
import type { CommunityBan } from '@kelva/contract/communities'
import { Avatar, Button, claimFocus, EmptyState, Input, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useCommunityBans } from '../../../core/communities/communities'
import { toBasicPersonView } from '../../../core/realtime/views'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { RelativeTime } from '../../../shell/parts/dates'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { LoadedData } from '../../../shell/settingsKit'
import { liftBan } from '../api'
import type { SectionProps } from '../sections'
import { banMatchesSearch } from './banSearch'
import { useModeratorNames } from './useModeratorNames'
import '../lists.css'

/** The banned people, since when and why. */
export function BansSection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const query = useCommunityBans(communityId)
  const [search, setSearch] = useState('')
  // The ban that is being asked about, or null while no dialog is open. It holds the whole ban
  // instead of an id, so the dialog can still name the person when the row has left the list.
  const [lifting, setLifting] = useState<CommunityBan | null>(null)
  // Takes the focus after a ban is lifted. The element wraps the list and stays mounted when a row
  // disappears, and its tabIndex of -1 lets code focus it without making it a tab stop.
  const area = useRef<HTMLDivElement>(null)
  return (
    <>
      <p className="qv-t-body qv-c-2 adm-list-lead">{t('bans.lead')}</p>
      <Input
        icon="search"
        label={t('bans.search')}
        placeholder={t('bans.searchPlaceholder')}
        autoComplete="off"
        value={search}
        onChange={(event) => setSearch(event.target.value)}
        fieldClassName="adm-search"
      />
      <div ref={area} tabIndex={-1} className="adm-list-area">
        <LoadedData query={query} avatars>
          {({ pages }) => {
            // Holds just the pages fetched so far, so the search below covers those and not bans
            // that are still to be loaded.
            const bans = pages.flatMap((page) => page.bans)
            // Tested on the unfiltered bans: this state means that nobody is banned, while a
            // search without a match is handled in BanList. There the button for loading more
            // stays below the message, so a search can go on into further pages.
            if (bans.length === 0) {
              return (
                <EmptyState
                  kind="no-friends"
                  size={120}
                  headingLevel={3}
                  title={t('bans.emptyTitle')}
                  description={t('bans.emptyDescription')}
                />
              )
            }
            return (
              <>
                <BanList communityId={communityId} bans={bans} search={search} onLift={setLifting} />
                <LoadMore byPress query={query} label={t('states.loadMore')} />
              </>
            )
          }}
        </LoadedData>
      </div>
      {lifting && (
        <LiftDialog
          communityId={communityId}
          ban={lifting}
          onClose={() => setLifting(null)}
          onLifted={() => area.current && claimFocus(area.current)}
        />
      )}
    </>
  )
}

interface BanListProps extends SectionProps {
  bans: readonly CommunityBan[]
  search: string
  onLift: (ban: CommunityBan) => void
}

function BanList({ communityId, bans, search, onLift }: BanListProps) {
  const { t } = useCommunitySettingsI18n()
  // Gets all loaded bans, not the filtered ones, so typing in the search field does not change
  // which moderators are looked up. As a hook it also has to run before the early return below.
  const moderatorName = useModeratorNames(communityId, bans)
  const listed = bans.filter((ban) => banMatchesSearch(ban, search))
  if (listed.length === 0) {
    return (
      <EmptyState kind="no-search-results" size={100} headingLevel={3} title={t('bans.noResults')} description={null} />
    )
  }
  return (
    <ul className="adm-rows" aria-label={t('bans.listLabel', { count: listed.length })}>
      {listed.map((ban) => (
        <li key={ban.user.id} className="adm-row">
          <Avatar person={toBasicPersonView(ban.user)} size={36} decorative />
          <div className="adm-row-text">
            <div>
              <span className="qv-t-label">{ban.user.displayName}</span>{' '}
              <span className="qv-t-sm qv-c-3">@{ban.user.username}</span>
            </div>
            <div className={ban.reason ? 'qv-t-sm' : 'qv-t-sm qv-c-3'}>{ban.reason || t('bans.noReason')}</div>
            <div className="qv-t-caption qv-c-3">
              {t('bans.by', { name: moderatorName(ban.moderatorId) })} · <RelativeTime date={ban.createdAt} />
            </div>
          </div>
          <Button size="sm" variant="secondary" onClick={() => onLift(ban)}>
            {t('bans.lift')}
          </Button>
        </li>
      ))}
    </ul>
  )
}

interface LiftDialogProps extends SectionProps {
  ban: CommunityBan
  onClose: () => void
  /** Called once the row is gone, and with it the button that had the focus. */
  onLifted: () => void
}

function LiftDialog({ communityId, ban, onClose, onLifted }: LiftDialogProps) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  // Taken from the ban in the props, so title, description and toast all use the same name,
  // whatever happens to the list in the meantime.
  const { id, displayName: name } = ban.user
  return (
    <AsyncConfirmDialog
      title={t('bans.liftTitle', { name })}
      description={t('bans.liftDescription', { name })}
      confirmLabel={t('bans.lift')}
      onConfirm={async () => {
        // The order matters: if the request is rejected, neither of the next two lines runs, so
        // the focus stays where it is and no success is announced.
        await liftBan(queryClient, communityId, id)
        onLifted()
        toast({ tone: 'success', title: t('bans.lifted', { name }) })
      }}
      onClose={onClose}
    />
  )
}
