/*
 * Sample entries for the feed of what friends did. The text is ready-made markup with the names
 * taken from `people`, so renaming a person there changes the feed as well.
 */
import type { FeedRowProps } from '@kelva/ui'
import { people } from './people'

const { nuve, pirel, ferin, lirya, dagen } = people

/**
 * `id` belongs to a person, not to the entry. The film night entry names nobody in its text and
 * still carries nuve's. As things stand no person appears twice.
 */
type SampleFeedEntry = { id: string } & Pick<FeedRowProps, 'text' | 'time' | 'icon'>

/** What friends did, each with the identifier of a person. */
export const SAMPLE_FEED: readonly SampleFeedEntry[] = [
  {
    id: pirel.id,
    text: (
      <>
        <b>{pirel.name}</b> Oyun Odası’na katıldı
      </>
    ),
    time: '2 dk',
    icon: 'voice-channel',
  },
  {
    id: dagen.id,
    text: (
      <>
        <b>{dagen.name}</b> yayın başlattı: Minecraft
      </>
    ),
    time: '6 dk',
    icon: 'stream',
  },
  {
    id: ferin.id,
    text: (
      <>
        <b>{ferin.name}</b> seni <b>#genel-sohbet</b> kanalında andı
      </>
    ),
    time: '9 dk',
    icon: 'mention',
  },
  {
    id: lirya.id,
    text: (
      <>
        <b>{lirya.name}</b> seni <b>Yazılım Kulübü</b>’ne davet etti
      </>
    ),
    time: '1 sa',
    icon: 'invite',
  },
  {
    id: nuve.id,
    text: (
      <>
        <b>Film Gecesi</b> 30 dakika içinde başlıyor
      </>
    ),
    time: '1 sa',
    icon: 'calendar',
  },
]
