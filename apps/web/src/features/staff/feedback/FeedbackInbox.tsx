import { FEEDBACK_STATUSES } from '@kelva/contract/feedback'
import { EmptyState, Segmented } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { useModerationI18n } from '../../moderation'
import { StaffList } from '../kit'
import { type FeedbackFilter, useFeedback, useFeedbackStatus } from './api'
import { FeedbackInboxItem } from './FeedbackInboxItem'
import '../inbox/inbox.css'
import '../kit/staffLists.css'

const FILTERS: readonly FeedbackFilter[] = ['ALL', ...FEEDBACK_STATUSES]

/** The feedback from the application's feedback button. An address with an `item` opens that entry. */
export function FeedbackInbox() {
  const { t } = useModerationI18n()
  const wanted = new URLSearchParams(useLocation().search).get('item')
  const [filter, setFilter] = useState<FeedbackFilter>(wanted ? 'ALL' : 'NEW')
  const query = useFeedback(filter)
  const changeStatus = useFeedbackStatus(filter)
  const pages = query.data?.pages ?? []
  const isLoaded = pages.some(({ items }) => items.some(({ id }) => id === wanted))

  // Repeated after each further page, but not when new feedback arrives: that must not scroll the page.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above.
  useEffect(() => {
    if (isLoaded) document.getElementById(`fb-${wanted}`)?.scrollIntoView({ block: 'center' })
  }, [wanted, isLoaded, pages.length])

  return (
    <div className="staff-inbox">
      <div className="staff-inbox-head">
        <Segmented
          label={t('staffFeedback.filter')}
          value={filter}
          options={FILTERS.map((value) => ({
            value,
            label: t(value === 'ALL' ? 'staffFeedback.all' : `staffFeedback.status.${value}`),
          }))}
          onValueChange={setFilter}
        />
      </div>
      <StaffList
        query={query}
        rows={4}
        empty={
          <EmptyState
            kind="no-messages"
            size={110}
            headingLevel={2}
            title={t('staffFeedback.empty')}
            description={t('staffFeedback.emptyHelp')}
          />
        }
      >
        {(items) => (
          <ul className="staff-items">
            {items.map((item) => (
              <FeedbackInboxItem
                key={item.id}
                item={item}
                isHighlighted={item.id === wanted}
                onStatus={(status, known) => changeStatus(item.id, status, known)}
              />
            ))}
          </ul>
        )}
      </StaffList>
    </div>
  )
}
