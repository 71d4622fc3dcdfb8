/*
 * Lists the communities that are barred from opening salons, with the time and, if given, the
 * reason. A viewer with the right permission gets a button in each row, which stores that
 * community in state and so opens the dialog. The dialog asks for a reason, sends the request and
 * has the cinema overviews refreshed.
 */
import type { CinemaOverview } from '@kelva/contract/staff/cinema'
import { Button } from '@kelva/ui'
import { useState } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import { ReasonConfirmDialog, StaffPanel, useStaffI18n, useStaffPermission, useStaffWrite } from '../kit'
import { CINEMA_KEY, reinstateCinema } from './api'
import '../kit/staffLists.css'

/**
 * Taken from the list in the overview itself, so the rows follow the contract's type.
 */
type SuspendedCommunity = CinemaOverview['suspended'][number]

/** Communities that may not open salons, with buttons to allow it again. */
export function SuspendedSalons({ communities }: { communities: readonly SuspendedCommunity[] }) {
  const { t } = useStaffI18n()
  // Decides only about the buttons; the list itself shows without this permission.
  const mayReinstate = useStaffPermission('communities.suspend')
  // Holds the whole community and not its place in the list. The dialog stands outside the list,
  // so it keeps its name and id even if a refresh removes the row meanwhile. Null means that no
  // dialog is open.
  const [reinstating, setReinstating] = useState<SuspendedCommunity | null>(null)
  return (
    <StaffPanel title={t('cinema.suspendedTitle')}>
      {communities.length === 0 ? (
        <p className="qv-t-sm qv-c-3">{t('cinema.suspendedNone')}</p>
      ) : (
        <ul className="staff-lines" aria-label={t('cinema.suspendedTitle')}>
          {communities.map((community) => (
            <li key={community.id} className="staff-line">
              <div className="staff-item-main">
                <span className="qv-t-label">{community.name}</span>
                <span className="qv-t-caption qv-c-3">
                  <RelativeTime date={community.since} />
                  {community.reason && ` · ${community.reason}`}
                </span>
              </div>
              {mayReinstate && (
                <Button size="sm" variant="secondary" onClick={() => setReinstating(community)}>
                  {t('cinema.reinstate')}
                </Button>
              )}
            </li>
          ))}
        </ul>
      )}
      {reinstating && <ReinstateDialog community={reinstating} onClose={() => setReinstating(null)} />}
    </StaffPanel>
  )
}

/**
 * Mounted only while a community is chosen. It names CINEMA_KEY without a number of days as the
 * key to refresh, since that is the prefix shared by the overviews of all ranges.
 */
function ReinstateDialog({ community, onClose }: { community: SuspendedCommunity; onClose: () => void }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  return (
    <ReasonConfirmDialog
      title={t('cinema.reinstateTitle', { name: community.name })}
      description={t('cinema.reinstateDescription')}
      confirmLabel={t('cinema.reinstate')}
      onConfirm={(reason) => write(() => reinstateCinema(community.id, reason), { refresh: [CINEMA_KEY] })}
      onClose={onClose}
    />
  )
}
