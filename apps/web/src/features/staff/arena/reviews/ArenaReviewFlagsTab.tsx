/*
 * Lists the review flags for a chosen status and opens one of three dialogs for a flag. The filter
 * goes into the query, and its flags become rows. A row reports just the name of a dialog; the tab
 * adds the flag, stores both together and looks up the component in DIALOGS. Closing a dialog
 * clears that state.
 */
import type { ArenaReviewFlag } from '@kelva/contract/staff/arena'
import { REVIEW_FLAG_FILTERS, type ReviewFlagFilter } from '@kelva/contract/staff/choices'
import { Badge, Button, EmptyState, Segmented } from '@kelva/ui'
import { useState } from 'react'
import { recordRow } from '../../../../shell/parts/recordRow'
import { formatStaffDate, StaffBlock, StaffList, StaffPersonChip, useStaffI18n } from '../../kit'
import { useReviewFlags } from '../api'
import { ArenaTrustDialog } from './ArenaTrustDialog'
import { FlagRatersDialog } from './FlagRatersDialog'
import { ResolveFlagDialog } from './ResolveFlagDialog'
import '../../kit/staffLists.css'

/**
 * All three take FlagDialogProps, which lets the tab draw whichever is chosen with the same
 * element. A further dialog needs the same props, an entry here and a button in FlagRow.
 */
const DIALOGS = { trust: ArenaTrustDialog, raters: FlagRatersDialog, resolve: ResolveFlagDialog }
type DialogName = keyof typeof DIALOGS

/** Players with complaints from several teams. Nobody is excluded before a review. */
export function ArenaReviewFlagsTab() {
  const { t } = useStaffI18n()
  const [filter, setFilter] = useState<ReviewFlagFilter>('open')
  const query = useReviewFlags(filter)
  // One state for both values, so a dialog cannot be open without its flag, nor two at once.
  const [open, setOpen] = useState<{ flag: ArenaReviewFlag; dialog: DialogName } | null>(null)
  // Starts with a capital letter because JSX would read a lowercase name as an HTML element.
  const Dialog = open && DIALOGS[open.dialog]
  // The dialog stands outside StaffList and uses the flag stored at the click. It therefore stays
  // open when the list is refreshed and no longer contains that flag, for example after it was
  // resolved under the "open" filter.
  return (
    <StaffBlock
      title={t('arena.tab.reviews')}
      lead={t('arena.reviews.lead')}
      actions={
        <Segmented
          label={t('arena.reviews.filter')}
          value={filter}
          options={REVIEW_FLAG_FILTERS.map((value) => ({ value, label: t(`arena.reviews.status.${value}`) }))}
          onValueChange={setFilter}
        />
      }
    >
      <StaffList
        query={query}
        rows={4}
        empty={
          <EmptyState kind="no-search-results" headingLevel={2} title={t('arena.reviews.empty')} description={null} />
        }
      >
        {(flags) => (
          <div className="staff-items">
            {flags.map((flag) => (
              <FlagRow key={flag.id} flag={flag} onOpen={(dialog) => setOpen({ flag, dialog })} />
            ))}
          </div>
        )}
      </StaffList>
      {open && Dialog && <Dialog flag={open.flag} onClose={() => setOpen(null)} />}
    </StaffBlock>
  )
}

const FlagRow = recordRow(function FlagRow({
  flag,
  onOpen,
}: {
  flag: ArenaReviewFlag
  onOpen: (dialog: DialogName) => void
}) {
  const { t, lang } = useStaffI18n()
  const { user, sessions, createdAt, status, restricted, restrictedUntil } = flag
  // Every status other than OPEN is shown as resolved and loses the button that resolves it.
  const isOpen = status === 'OPEN'
  const dateText = (date: string) => formatStaffDate(date, lang)
  // Trust and raters can be opened for resolved flags too. A restriction has its own badge,
  // separate from the flag's status; without an end date it is shown with no date.
  return (
    <article className="staff-item is-row">
      <StaffPersonChip
        user={user}
        sub={`${t('arena.reviews.sessions', { count: sessions })} · ${dateText(createdAt)}`}
      />
      <span className="staff-cell">
        <Badge tone={isOpen ? 'warning' : 'neutral'}>{t(`arena.reviews.status.${isOpen ? 'open' : 'resolved'}`)}</Badge>
        {restricted && (
          <Badge tone="danger">
            {restrictedUntil
              ? t('arena.reviews.restrictedUntil', { date: dateText(restrictedUntil) })
              : t('arena.reviews.restricted')}
          </Badge>
        )}
      </span>
      <span className="staff-cell">
        <Button size="sm" variant="ghost" onClick={() => onOpen('trust')}>
          {t('arena.reviews.trust')}
        </Button>
        <Button size="sm" variant="ghost" onClick={() => onOpen('raters')}>
          {t('arena.reviews.raters')}
        </Button>
        {isOpen && (
          <Button size="sm" variant="secondary" onClick={() => onOpen('resolve')}>
            {t('arena.reviews.resolve')}
          </Button>
        )}
      </span>
    </article>
  )
})
