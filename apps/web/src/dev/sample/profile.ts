/*
 * Fixed data for one sample profile card and for the tab bar of a profile page.
 */
import type { ProfileCardProps, TabItem } from '@kelva/ui'
import { art } from './art'
import { sampleCommunity } from './communities'
import { people } from './people'

/** The profile card of the first sample person, as the gallery and the sample chat show it. */
export const SAMPLE_PROFILE: ProfileCardProps = {
  person: people.lavo,
  banner: art('aurora'),
  badges: ['verified', 'developer', { id: 'early', icon: 'sparkle', label: 'Erken üye' }],
  customStatus: '🎧 Gece mesaisinde',
  pronouns: 'o/onu',
  bio: people.lavo.bio,
  tags: ['Geliştirici', 'Oyun', 'Fotoğraf'],
  activityProgress: 42,
  roles: [
    { name: 'Yönetici', color: 'role-violet' },
    { name: 'Geliştirici', color: 'role-blue' },
    { name: 'Erken Üye', color: 'role-amber' },
  ],
  mutualCommunities: ['pixel-world', 'game-lab', 'yazilim-kulubu'].map(sampleCommunity),
  mutualFriendCount: 12,
  dialog: false,
}

/**
 * The profile page opens the tab whose `value` is `o`, so renaming that value here must be matched
 * there. The 15 is typed by hand and equals the card's 12 mutual friends plus its 3 mutual
 * communities.
 */
export const PROFILE_TABS: readonly TabItem[] = [
  { value: 'o', label: 'Genel Bakış' },
  { value: 'a', label: 'Etkinlik' },
  { value: 'm', label: 'Ortaklar', count: 15 },
  { value: 'g', label: 'Galeri' },
]
