/*
 * Shows the contact messages of one status, or of all, and passes each card a way to change its
 * status. The filter is local state that goes to both the query and the status change, so the two
 * refer to the same list.
 */
import { CONTACT_STATUSES } from '@kelva/contract/staff/choices'
import { EmptyState, Segmented } from '@kelva/ui'
import { useId, useState } from 'react'
import { StaffList, useStaffI18n } from '../kit'
import { type ContactFilter, useContactStatus, useStaffContact } from './api'
import { ContactMessageCard } from './ContactMessageCard'
import '../inbox/inbox.css'
import '../kit/staffLists.css'

/**
 * ALL is an extra choice and not a status of a message, which is why its label has a text key of
 * its own.
 */
const FILTERS: readonly ContactFilter[] = ['ALL', ...CONTACT_STATUSES]

/** Messages from the contact form of the public site. */
export function ContactInbox() {
  const { t } = useStaffI18n()
  // Names the section after its visible heading, with an id that stays unique on the page.
  const titleId = useId()
  // Starts with the new messages. The choice is not kept in the address, so it is lost when the
  // inbox unmounts.
  const [filter, setFilter] = useState<ContactFilter>('NEW')
  const query = useStaffContact(filter)
  // Must get the same filter as the query above; with another one it would refer to a list that is
  // not on screen.
  const changeStatus = useContactStatus(filter)
  return (
    <section aria-labelledby={titleId} className="staff-inbox">
      <div className="staff-inbox-head">
        <h2 id={titleId} className="qv-t-h3">
          {t('contact.inbox')}
        </h2>
        <Segmented
          label={t('contact.filter')}
          value={filter}
          options={FILTERS.map((value) => ({
            value,
            label: t(value === 'ALL' ? 'contact.all' : `contact.status.${value}`),
          }))}
          onValueChange={setFilter}
        />
      </div>
      <StaffList
        query={query}
        rows={4}
        avatars={false}
        empty={
          <EmptyState
            kind="no-messages"
            size={90}
            headingLevel={3}
            title={t('contact.empty')}
            description={t('contact.emptyHelp')}
          />
        }
      >
        {(messages) => (
          <ul className="staff-items">
            {messages.map((message) => (
              <ContactMessageCard
                key={message.id}
                m={message}
                onStatus={(status, known) => changeStatus(message.id, status, known)}
              />
            ))}
          </ul>
        )}
      </StaffList>
    </section>
  )
}
