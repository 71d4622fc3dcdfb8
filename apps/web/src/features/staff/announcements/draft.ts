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

/** The unfinished announcement. It stays while the user visits other pages. */
export const useAnnouncementDraft = create<AnnouncementDraft>()(() => EMPTY_ANNOUNCEMENT)
onAccountChange(() => useAnnouncementDraft.setState(EMPTY_ANNOUNCEMENT, true))

/** Clears the text for the next announcement, unless that was begun during the request. */
export function forgetAnnouncement(sent: AnnouncementDraft): void {
  if (useAnnouncementDraft.getState() === sent) useAnnouncementDraft.setState(EMPTY_ANNOUNCEMENT, true)
}
