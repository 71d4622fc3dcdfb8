/*
 * Shows a plain composer above an expanded one filled with text and two pictures, which can be
 * edited, removed and sent.
 */
import { Composer, type ComposerAttachment } from '@kelva/ui'
import { useState } from 'react'

/**
 * Removal goes by id, so ids must differ.
 */
const PICTURES: ComposerAttachment[] = [
  { id: '1', art: 'aurora', name: 'kare-1.png' },
  { id: '2', art: 'city', name: 'kare-2.png' },
]

export function ComposerStory() {
  const [text, setText] = useState('Dün geceden iki kare 📷')
  const [attachments, setAttachments] = useState(PICTURES)
  return (
    <div className="qv-stage col stretch">
      <Composer channel="genel-sohbet" />
      <Composer
        channel="medya"
        expanded
        focus
        slowmode="5 sn"
        value={text}
        onValueChange={setText}
        attachments={attachments}
        onRemoveAttachment={(id) => setAttachments((files) => files.filter((file) => file.id !== id))}
        onSubmit={() => {
          // Text and pictures are cleared together, as a message takes both with it.
          setText('')
          setAttachments([])
        }}
      />
    </div>
  )
}
