/*
 * Holds the communities of the gallery and the ways to read them. `makeSampleCommunity` completes
 * each record, `sampleCommunity` finds one by its identifier, and `withNews` reshapes one into the
 * props of a row. The order of the list matters, because its first entry stands in for an
 * identifier that isn't found.
 */
import type { SceneKind } from '@kelva/ui'
import type { CommunityView } from '@kelva/ui/views'
import { art } from './art'
import { people } from './people'

interface Extras {
  verified?: boolean
  unread?: boolean
  mentions?: number
}

interface SampleCommunity extends CommunityView, Extras {
  /**
   * Optional in `Extras` but required here: `makeSampleCommunity` supplies false where nothing was
   * given.
   */
  verified: boolean
  scene: SceneKind
  /** What happened last, in one line. */
  last: string
}

function makeSampleCommunity(
  id: string,
  name: string,
  memberCount: number,
  onlineCount: number,
  scene: SceneKind,
  last: string,
  extras: Extras = {},
): SampleCommunity {
  // The identifier picks the drawing of the icon, the scene that of the banner. `extras` must be
  // spread last to override the default: 'pixel-world' ends with `verified` true, while
  // 'film-kulubu' passes no extras and keeps false, with `unread` and `mentions` absent.
  return {
    id,
    name,
    memberCount,
    onlineCount,
    icon: art(id),
    banner: art(scene),
    scene,
    last,
    verified: false,
    ...extras,
  }
}

/**
 * Must never be empty, since `sampleCommunity` asserts that a first entry exists.
 */
export const SAMPLE_COMMUNITIES: readonly SampleCommunity[] = [
  makeSampleCommunity(
    'pixel-world',
    'Pixel World',
    13200,
    2400,
    'peaks',
    `${people.pirel.name} bir ekran görüntüsü paylaştı`,
    { verified: true, unread: true },
  ),
  makeSampleCommunity('game-lab', 'Game Lab', 4800, 612, 'arena', '#turnuva — 12 yeni mesaj', { mentions: 2 }),
  makeSampleCommunity(
    'yazilim-kulubu',
    'Yazılım Kulübü',
    9100,
    1100,
    'city',
    `${people.ferin.name} #typescript kanalında yazıyor`,
    { verified: true },
  ),
  makeSampleCommunity('gece-ekibi', 'Gece Ekibi', 86, 14, 'aurora', 'Sohbet odasında 4 kişi', { unread: true }),
  makeSampleCommunity('film-kulubu', 'Film Kulübü', 2300, 208, 'dunes', 'Cuma Film Gecesi: oylama açık'),
  makeSampleCommunity('kelva-creators', 'KELVA Creators', 21700, 3900, 'nebula', 'Yeni duyuru yayınlandı', {
    verified: true,
  }),
]

/** What the first community says of itself. */
export const SAMPLE_DESCRIPTION = 'Oyun, teknoloji ve yaratıcılık üzerine Türkiye’nin aktif topluluklarından biri.'

/** The community with that identifier; the first one if there is none. */
export const sampleCommunity = (id: string): SampleCommunity =>
  SAMPLE_COMMUNITIES.find((community) => community.id === id) ?? SAMPLE_COMMUNITIES[0]!

/** A community with its news, as the rail and the lists tell them. */
export const withNews = (community: SampleCommunity) => ({
  community,
  unread: community.unread,
  mentions: community.mentions,
  lastActivity: community.last,
})
