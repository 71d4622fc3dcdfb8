/*
 * Stacks the contact section of the staff area: a translated header, then the message inbox, then
 * the help votes table.
 */
import { StaffSectionHeader, useStaffI18n } from '../kit'
import { ContactInbox } from './ContactInbox'
import { HelpVotesTable } from './HelpVotesTable'

export function StaffContactPage() {
  const { t } = useStaffI18n()
  return (
    <>
      <StaffSectionHeader title={t('sections.contact')} description={t('contact.lead')} />
      <ContactInbox />
      <HelpVotesTable />
    </>
  )
}
