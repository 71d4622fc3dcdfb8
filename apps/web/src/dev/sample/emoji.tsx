/*
 * Supplies the categories of emoji for the picker stories. `sampleEmoji` makes a plain entry, and
 * `gesture` makes one that also comes in five skin tones, computed rather than typed out. The
 * community's own emoji are written as full objects, because their identifier differs from their
 * name and one of them is locked.
 */
import { Emblem, type EmojiCategory, type EmojiItem } from '@kelva/ui'

/**
 * The first of five consecutive modifiers, 0x1F3FB to 0x1F3FF. They lie above 0xFFFF, so they need
 * `String.fromCodePoint`; `fromCharCode` would cut them to 16 bits.
 */
const LIGHTEST_TONE = 0x1f3fb
/**
 * Gives the offsets 0 to 4. A sixth would reach 0x1F400, which is no skin tone.
 */
const TONES = 5

/** The emoji in the five skin tones, lightest first. */
const skinTones = (emoji: string): string[] =>
  Array.from({ length: TONES }, (_, tone) => emoji + String.fromCodePoint(LIGHTEST_TONE + tone))

/**
 * The identifier serves as the name too. Without keywords an entry gets an empty list, and without
 * skins the field stays undefined.
 */
const sampleEmoji = (
  id: string,
  native: string,
  keywords: readonly string[] = [],
  skins?: readonly string[],
): EmojiItem => ({ id, name: id, native, keywords, skins })

/**
 * For 'clap' the skins are 👏 followed by each modifier in turn, while `native` stays without one.
 * A modifier has to come directly after its base emoji, so `native` mustn't end in a variation
 * selector as the heart below does.
 */
const gesture = (id: string, native: string, ...keywords: string[]) =>
  sampleEmoji(id, native, keywords, skinTones(native))

/**
 * `native` is no unique key: 'mod_onay' and 'white_check_mark' share the same character, so tell
 * entries apart by `id`.
 */
export const SAMPLE_EMOJI_CATEGORIES: readonly EmojiCategory[] = [
  {
    id: 'pixel-world',
    label: 'Pixel World',
    iconNode: <Emblem id="pixel-world" size={22} radius={6} />,
    emojis: [
      { id: 'c:1', name: 'pw_kalp', native: '💜', keywords: ['kalp'] },
      { id: 'c:2', name: 'pw_gg', native: '🎮', keywords: ['gg'] },
      {
        id: 'c:3',
        name: 'mod_onay',
        native: '✅',
        keywords: [],
        locked: true,
        lockedReason: 'Yalnızca Moderatör rolü kullanabilir.',
      },
    ],
  },
  {
    id: 'people',
    label: 'İnsanlar',
    icon: 'emoji',
    emojis: [
      sampleEmoji('grinning', '😀', ['smile', 'happy']),
      sampleEmoji('joy', '😂', ['laugh', 'tears']),
      sampleEmoji('heart_eyes', '😍', ['love']),
      sampleEmoji('thinking_face', '🤔', ['hmm']),
      sampleEmoji('sob', '😭', ['cry']),
      gesture('+1', '👍', 'thumbsup', 'yes'),
      gesture('-1', '👎', 'thumbsdown', 'no'),
      gesture('clap', '👏', 'applause'),
      gesture('wave', '👋', 'hello'),
      gesture('muscle', '💪', 'strong'),
      gesture('pray', '🙏', 'please', 'thanks'),
      sampleEmoji('eyes', '👀', ['look']),
    ],
  },
  {
    id: 'nature',
    label: 'Doğa',
    icon: 'sun',
    emojis: [
      sampleEmoji('fire', '🔥', ['hot', 'lit']),
      sampleEmoji('sparkles', '✨'),
      sampleEmoji('star', '⭐'),
      sampleEmoji('rainbow', '🌈'),
      sampleEmoji('cat', '🐱'),
      sampleEmoji('dog', '🐶'),
    ],
  },
  {
    id: 'symbols',
    label: 'Semboller',
    icon: 'sparkle',
    emojis: [
      sampleEmoji('heart', '❤\uFE0F', ['love']),
      sampleEmoji('100', '💯', ['hundred']),
      sampleEmoji('white_check_mark', '✅'),
      sampleEmoji('x', '❌'),
    ],
  },
]
