import { StaffSectionHeader, useStaffI18n } from '../kit'
import { AnnouncementComposer } from './AnnouncementComposer'
import { AnnouncementHistory } from './AnnouncementHistory'

export function AnnouncementsPage() {
  const { t } = useStaffI18n()
  return (
    <>
      <StaffSectionHeader title={t('sections.announcements')} description={t('announcements.lead')} />
      <AnnouncementComposer />
      <AnnouncementHistory />
    </>
  )
}
