/*
 * Shows a composer with an add menu and an extra tool button, and with the GIF button switched
 * off.
 */
import { Composer, IconButton, type MenuEntry } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'

/**
 * Kept outside the component, so the array stays the same while each keystroke renders the
 * composer again.
 */
const ADD_MENU: MenuEntry[] = [
  { id: 'upload', icon: 'upload', label: 'Dosya yükle', onSelect: doNothing },
  { id: 'poll', icon: 'poll', label: 'Anket oluştur', onSelect: doNothing },
]

export function ComposerMenuStory() {
  const [text, setText] = useState('')
  return (
    <div className="qv-stage col stretch" style={{ maxWidth: 720 }}>
      <Composer
        channel="genel-sohbet"
        value={text}
        onValueChange={setText}
        gifEnabled={false}
        addMenu={ADD_MENU}
        tools={<IconButton icon="mic" label="Sesli mesaj kaydet (basılı tut)" />}
      />
    </div>
  )
}
