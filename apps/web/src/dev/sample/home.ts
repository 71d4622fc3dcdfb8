/*
 * Ready-made props for two kinds of card: conversations and friends who are active now. The three
 * conversations name the other side through a different field each, `person`, `community` or
 * `group`. Names and quoted lines come from the other samples, so they follow changes made there.
 */
import type { ActiveNowCardProps, ConversationCardProps } from '@kelva/ui'
import { art } from './art'
import { sampleCommunity } from './communities'
import { TALK_LINES } from './messages'
import { people } from './people'

/** The contents of the personal home page's cards, there and in the cards' own stories. */

const { nuve, pirel, tiko, ferin, obel, suvo, dagen } = people

/**
 * The same line as nuve's message of 21:22 in `SampleTalk`. The text is shared, but the time is
 * typed in both places and has to be changed in both.
 */
export const DIRECT_CONVERSATION: ConversationCardProps = {
  person: nuve,
  text: TALK_LINES.nuve,
  time: '21:22',
  unread: 2,
}

export const CHANNEL_CONVERSATION: ConversationCardProps = {
  community: sampleCommunity('yazilim-kulubu'),
  name: 'Yazılım Kulübü',
  channel: 'typescript',
  text: `${suvo.name}: Server components ile ilgili yazıyı okudunuz mu?`,
  time: 'Dün',
}

export const GROUP_CONVERSATION: ConversationCardProps = {
  group: [tiko, ferin],
  name: 'Haftasonu Ekibi',
  text: `${tiko.name}: Cumartesi 20:00 herkese uyar mı?`,
  time: '20:41',
}

/**
 * In the first entry '3 kişi' counts pirel and the two `others`; adding somebody means changing
 * that text too.
 */
export const ACTIVE_FRIENDS: readonly ActiveNowCardProps[] = [
  {
    person: pirel,
    kind: 'voice',
    title: 'Oyun Odası’nda',
    where: 'Pixel World · 3 kişi',
    others: [nuve, tiko],
    cover: art('dusk'),
  },
  {
    person: dagen,
    kind: 'stream',
    title: 'Minecraft yayınında',
    where: 'Gece Ekibi · 14 izleyici',
    cover: art('forest'),
    cta: 'İzle',
  },
  {
    person: obel,
    kind: 'playing',
    title: 'Counter-Strike 2 oynuyor',
    where: 'Rekabetçi · 38 dk',
    cover: art('city'),
    cta: 'Mesaj',
  },
]
