/** The emoji that somebody likes on this device: recent ones, favourites and the skin tone. */
import type { PickedEmoji } from '@kelva/ui'
import { create } from 'zustand'
import { OWN_STORAGE, onOwnStorage } from '../../../core/account/ownStorage'
import { readStoredJson, writeStoredJson } from '../../../core/host/storage'

const MAX_RECENTS = 36
const SKIN_TONES = 6
const QUICK_REACTIONS = ['🔥', '😂', '👍'] as const

interface EmojiPrefs {
  /** Most recent first. */
  recents: PickedEmoji[]
  /** Identifiers, newest first. */
  favorites: string[]
  /** 0 for the default, then 1 to 5 from light to dark. */
  skinTone: number
}

interface EmojiPrefsStore extends EmojiPrefs {
  use: (emoji: PickedEmoji) => void
  toggleFavorite: (id: string) => void
  setSkinTone: (tone: number) => void
}

function loadPrefs(): EmojiPrefs {
  const stored = readStoredJson<Partial<Record<keyof EmojiPrefs, unknown>>>(OWN_STORAGE.emoji, {})
  const { recents, favorites, skinTone } = stored
  return {
    recents: Array.isArray(recents)
      ? recents.filter((entry) => typeof entry?.id === 'string').slice(0, MAX_RECENTS)
      : [],
    favorites: Array.isArray(favorites) ? favorites.filter((id) => typeof id === 'string') : [],
    skinTone:
      Number.isInteger(skinTone) && 0 <= Number(skinTone) && Number(skinTone) < SKIN_TONES ? Number(skinTone) : 0,
  }
}

export const useEmojiPrefsStore = create<EmojiPrefsStore>()((set, get) => {
  function change(changes: Partial<EmojiPrefs>) {
    set(changes)
    const { recents, favorites, skinTone } = get()
    writeStoredJson(OWN_STORAGE.emoji, { recents, favorites, skinTone })
  }
  return {
    ...loadPrefs(),
    use: ({ id, name, native, src }) => {
      const others = get().recents.filter((recent) => recent.id !== id)
      change({ recents: [{ id, name, native, src }, ...others].slice(0, MAX_RECENTS) })
    },
    toggleFavorite: (id) => {
      const { favorites } = get()
      change({ favorites: favorites.includes(id) ? favorites.filter((other) => other !== id) : [id, ...favorites] })
    },
    setSkinTone: (skinTone) => change({ skinTone }),
  }
})

onOwnStorage(() => useEmojiPrefsStore.setState(loadPrefs()))

/** The three characters offered for one press: what was used last, filled up with the usual ones. */
export function quickReactions(recents: readonly PickedEmoji[]): string[] {
  const characters = new Set(recents.flatMap(({ native }) => native ?? []))
  for (const usual of QUICK_REACTIONS) characters.add(usual)
  return [...characters].slice(0, QUICK_REACTIONS.length)
}
