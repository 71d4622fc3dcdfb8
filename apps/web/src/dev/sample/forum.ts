/*
 * Three sample posts for the forum card, chosen to differ: one with a picture and two tags, one
 * that is joined, and one that is archived and has no replies.
 */
import type { ForumPostCardProps } from '@kelva/ui'
import { people } from './people'

/**
 * `href` is left out of the type, so whoever draws a post has to add its address. The third post
 * has no `reactions` at all, which isn't the same as a count of 0.
 */
export const SAMPLE_FORUM_POSTS: readonly Omit<ForumPostCardProps, 'href'>[] = [
  {
    title: 'Yeni sistem toplama rehberi yayında',
    author: people.ferin,
    preview: 'Bütçe, orta ve üst segment için güncel parça listeleri hazırladım. Sorularınızı buraya yazın.',
    tags: [
      { id: 'donanim', label: 'donanım' },
      { id: 'rehber', label: 'rehber' },
    ],
    replies: 18,
    reactions: 42,
    activity: '12 dk önce',
    image: { art: 'city' },
  },
  {
    title: '2026’da hangi oyunları bekliyorsunuz?',
    author: people.pirel,
    preview: 'Benim listemde ilk üç: yeni Elder Scrolls, GTA VI ve küçük bir bağımsız oyun.',
    tags: [{ id: 'oyun', label: 'oyun' }],
    replies: 7,
    reactions: 3,
    activity: '2 sa önce',
    joined: true,
  },
  {
    title: 'Kablosuz kulaklık gecikmesi',
    author: people.tiko,
    preview: 'Bluetooth kulaklıkta ses gecikmesi yaşıyorum, çözüm önerisi?',
    tags: [{ id: 'soru', label: 'soru' }],
    replies: 0,
    activity: 'Dün',
    archived: true,
  },
]
