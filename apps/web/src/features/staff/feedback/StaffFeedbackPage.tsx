import { StaffSectionHeader, useStaffI18n } from '../kit'
import { FeedbackInbox } from './FeedbackInbox'

export function StaffFeedbackPage() {
  const { t } = useStaffI18n()
  return (
    <>
      <StaffSectionHeader title={t('sections.feedback')} description={t('feedback.lead')} />
      <FeedbackInbox />
    </>
  )
}
