import { type EmojiItem, emojiInTone } from './emojiItems'

/** The picture of a community emoji, or the character. */
export function EmojiFace({ emoji, tone }: { emoji: EmojiItem; tone: number }) {
  return emoji.src ? (
    <img src={emoji.src} alt="" loading="lazy" draggable={false} />
  ) : (
    <span>{emojiInTone(emoji, tone)}</span>
  )
}
