import type { AnnouncementContent } from '@kelva/contract/staff/announcements'
import { create } from 'zustand'
import { onAccountChange } from '../../../core/account/accountReset'

type AnnouncementDraft = Omit<AnnouncementContent, 'url'> & { url: string }

const EMPTY_ANNOUNCEMENT: AnnouncementDraft = {
  title: { tr: '', en: '' },
  body: { tr: '', en: '' },
  url: '',
  segment: 'staff',
}

/** The announcement that is being written. Looking something up on another page takes nothing of it away. */
export const useAnnouncementDraft = create<AnnouncementDraft>()(() => EMPTY_ANNOUNCEMENT)
onAccountChange(() => useAnnouncementDraft.setState(EMPTY_ANNOUNCEMENT, true))

/** Makes room for the next one, unless that has been begun while the last was on its way. */
export function forgetAnnouncement(sent: AnnouncementDraft): void {
  if (useAnnouncementDraft.getState() === sent) useAnnouncementDraft.setState(EMPTY_ANNOUNCEMENT, true)
}
