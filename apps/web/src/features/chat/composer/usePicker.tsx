import type { Snowflake } from '@kelva/contract/records'
import type { EmojiPickerTab, PickedEmoji } from '@kelva/ui'
import { type ReactNode, type RefObject, useState } from 'react'
import { EmojiPopover } from '../../../core/frame/shellModules'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { GifResult } from '../emoji/api'
import { emojiMarkup } from './suggestions'
import type { useDraft } from './useDraft'

interface PickerOptions {
  draft: ReturnType<typeof useDraft>
  area: RefObject<HTMLTextAreaElement | null>
  /** The buttons that it opens beside. */
  anchor: Element | null
  locked: boolean
  communityId: Snowflake | undefined
  permissionChannelId: Snowflake
  onGif: (gif: GifResult) => void
}

interface Picker {
  open: (tab: EmojiPickerTab, gifQuery?: string) => void
  /** Opens a tab, or closes the picker when that tab is shown. */
  toggle: (tab: EmojiPickerTab) => void
  popover: ReactNode
}

/** The composer's picker: emoji go into the draft, a GIF is sent at once. */
export function usePicker({
  draft,
  area,
  anchor,
  locked,
  communityId,
  permissionChannelId,
  onGif,
}: PickerOptions): Picker {
  const { t } = useI18nNamespace('chat')
  const [state, setState] = useState({ isOpen: false, tab: 'emoji' as EmojiPickerTab, gifQuery: '' })

  const open = (tab: EmojiPickerTab, gifQuery = '') => setState({ isOpen: true, tab, gifQuery })

  function close() {
    setState((current) => ({ ...current, isOpen: false }))
    requestAnimationFrame(() => {
      // Unless the picker was closed by moving the focus elsewhere.
      if (document.activeElement === document.body) area.current?.focus()
    })
  }

  function insert(emoji: PickedEmoji) {
    // The picker may stay open, and then keeps the focus.
    if (emoji.native) return draft.insert(emoji.native, { focus: false })
    const { text, map } = draft.latest.current
    const name = `:${emoji.name}:`
    const before = text.slice(0, area.current?.selectionStart)
    const space = before && !/\s$/.test(before) ? ' ' : ''
    draft.insert(space + name, { focus: false, map: { ...map, [name]: emojiMarkup(emoji) } })
  }

  return {
    open,
    toggle: (tab) => (state.isOpen && state.tab === tab ? close() : open(tab)),
    popover: (
      <EmojiPopover
        open={state.isOpen && !locked}
        onOpenChange={close}
        anchor={anchor}
        communityId={communityId}
        channelId={communityId && permissionChannelId}
        label={t('emoji.pickerLabel')}
        onPick={insert}
        tab={state.tab}
        onTabChange={(tab) => setState((current) => ({ ...current, tab }))}
        gif={{ initialQuery: state.gifQuery, onPick: onGif }}
      />
    ),
  }
}
