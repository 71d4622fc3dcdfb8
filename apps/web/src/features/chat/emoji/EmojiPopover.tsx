import type { Snowflake } from '@kelva/contract/records'
import {
  EmojiPicker,
  type EmojiPickerTab,
  type LayerAlign,
  type LayerSide,
  type PickedEmoji,
  Sheet,
  usedKeyboardLast,
  useLayerKit,
  useMobileLayout,
} from '@kelva/ui'
import { useMemo, useRef } from 'react'
import { anchorRect, type PartRect, roomiestSide } from './anchorPlace'
import type { GifResult } from './api'
import { useEmojiPrefsStore } from './emojiPrefs'
import { GifPicker } from './GifPicker'
import { useGifEnabled } from './gifSwitch'
import { useEmojiCategories } from './useEmojiCategories'

export interface EmojiPopoverProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  anchor: Element | null
  /** A spot inside the anchor, from `partRect`. */
  anchorPart?: PartRect
  communityId?: Snowflake
  /** The channel whose permissions count; for a thread its parent. */
  channelId?: Snowflake
  /** Return false to keep the picker open for another choice. */
  onPick: (emoji: PickedEmoji) => unknown
  label: string
  side?: LayerSide | 'auto'
  align?: LayerAlign
  /** Leaves out the emoji of communities. */
  unicodeOnly?: boolean
  /** Adds a tab with GIFs, where the platform has them. */
  gif?: { onPick: (gif: GifResult) => void; initialQuery?: string }
  tab?: EmojiPickerTab
  onTabChange?: (tab: EmojiPickerTab) => void
}

/** The emoji picker beside an element, or in a sheet on phones. */
export function EmojiPopover({
  open,
  onOpenChange,
  anchor,
  anchorPart,
  communityId,
  channelId,
  onPick,
  label,
  side = 'top',
  align = 'end',
  unicodeOnly = false,
  gif,
  tab,
  onTabChange,
}: EmojiPopoverProps) {
  const isMobile = useMobileLayout()
  const kit = useLayerKit(open && !isMobile, () => onOpenChange(false))
  const gifEnabled = useGifEnabled()
  const categories = useEmojiCategories(communityId, channelId, open, !unicodeOnly)
  const { recents, favorites, skinTone, use, toggleFavorite, setSkinTone } = useEmojiPrefsStore()
  const recentIds = useMemo(() => recents.map(({ id }) => id), [recents])

  const place = useRef({ anchor, anchorPart })
  // The caller may drop the anchor at once, but the closing layer still returns the focus to it.
  if (open) place.current = { anchor, anchorPart }
  // Measured whenever the layer asks: the anchor may scroll or be rendered again.
  const trigger = useRef({
    getBoundingClientRect: () => anchorRect(place.current.anchor, place.current.anchorPart),
    get contextElement() {
      return (!place.current.anchorPart && place.current.anchor) || undefined
    },
    get returnsTo() {
      return place.current.anchor
    },
  })
  const placement = useMemo(
    () => (side !== 'auto' ? { side, align } : open ? roomiestSide(anchorRect(anchor, anchorPart)) : null),
    [side, align, open, anchor, anchorPart],
  )

  const picker = (
    <EmojiPicker
      categories={categories}
      recents={recentIds}
      favorites={favorites}
      onToggleFavorite={toggleFavorite}
      skinTone={skinTone}
      onSkinToneChange={setSkinTone}
      autoFocus={!isMobile}
      label={label}
      tab={tab}
      onTabChange={onTabChange}
      onPick={(emoji, keepOpen) => {
        use(emoji)
        const isTaken = onPick(emoji) !== false
        if (isTaken && !keepOpen) onOpenChange(false)
      }}
      gifContent={
        gif &&
        gifEnabled && (
          <GifPicker
            key={gif.initialQuery}
            initialQuery={gif.initialQuery}
            autoFocus={!isMobile}
            onPick={(result) => {
              gif.onPick(result)
              onOpenChange(false)
            }}
          />
        )
      }
    />
  )

  if (isMobile) {
    return (
      <Sheet
        open={open}
        onOpenChange={onOpenChange}
        title={label}
        hideTitle
        size="tall"
        className="qv-emojipick-sheet"
        // Whoever types or presses keys, such as on a tablet, must not be left behind the sheet.
        initialFocus={usedKeyboardLast() ? 'content' : 'none'}
      >
        {picker}
      </Sheet>
    )
  }
  return (
    kit && (
      <kit.PopoverLayer
        open={open}
        onOpenChange={onOpenChange}
        trigger={trigger}
        side={placement?.side ?? 'top'}
        align={placement?.align ?? align}
        sideOffset={8}
        collisionPadding={8}
        className="qv-emojipick-pop"
        label={label}
        initialFocus="none"
      >
        {picker}
      </kit.PopoverLayer>
    )
  )
}
