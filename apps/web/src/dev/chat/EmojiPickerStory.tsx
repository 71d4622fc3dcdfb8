/*
 * Shows a working emoji picker beside one without categories, labelled as loading. Recents,
 * favourites and skin tone live here and are handed back to the picker.
 */
import { EmojiPicker, type PickedEmoji } from '@kelva/ui'
import { useState } from 'react'
import { SAMPLE_EMOJI_CATEGORIES } from '../sample/emoji'

const MAX_RECENT = 27

/**
 * Returns a new array, also when the id is missing.
 */
const without = (ids: readonly string[], id: string) => ids.filter((other) => other !== id)

export function EmojiPickerStory() {
  const [picked, setPicked] = useState('—')
  const [recents, setRecents] = useState(['+1', 'fire', 'joy'])
  const [favorites, setFavorites] = useState(['heart'])
  const [skinTone, setSkinTone] = useState(0)

  // Moves the pick to the front without a duplicate: fire turns +1, fire, joy into fire, +1, joy.
  // An emoji without a native character is shown by name between colons.
  function pick({ id, name, native }: PickedEmoji) {
    setPicked(native ?? `:${name}:`)
    setRecents((ids) => [id, ...without(ids, id)].slice(0, MAX_RECENT))
  }

  return (
    <div className="qv-stage" style={{ alignItems: 'flex-start' }}>
      <div>
        <EmojiPicker
          categories={SAMPLE_EMOJI_CATEGORIES}
          autoFocus={false}
          recents={recents}
          favorites={favorites}
          onToggleFavorite={(id) => setFavorites((ids) => (ids.includes(id) ? without(ids, id) : [id, ...ids]))}
          skinTone={skinTone}
          onSkinToneChange={setSkinTone}
          onPick={pick}
        />
        <p className="qv-t-caption qv-c-3">Seçilen: {picked}</p>
      </div>
      <EmojiPicker categories={null} autoFocus={false} label="Emoji seçici · yükleniyor" />
    </div>
  )
}
