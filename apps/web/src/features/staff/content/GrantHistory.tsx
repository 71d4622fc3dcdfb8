/*
 * Lists the access requests as cards, with a text of its own when there are none.
 */
import { EmptyState } from '@kelva/ui'
import { StaffList, useStaffI18n } from '../kit'
import { useAccessGrants } from './api'
import { GrantCard } from './GrantCard'

export function GrantHistory() {
  const { t } = useStaffI18n()
  const query = useAccessGrants()
  // The heading names the section through a fixed id, so this may appear only once on a page.
  return (
    <section className="staff-grants" aria-labelledby="staff-grants-title">
      <h2 id="staff-grants-title" className="qv-t-h3">
        {t('content.grants.history')}
      </h2>
      <StaffList
        query={query}
        empty={
          <EmptyState
            kind="no-messages"
            size={90}
            headingLevel={3}
            title={t('content.grants.empty')}
            description={t('content.grants.emptyHelp')}
          />
        }
      >
        {(grants) => grants.map((grant) => <GrantCard key={grant.id} g={grant} />)}
      </StaffList>
    </section>
  )
}
