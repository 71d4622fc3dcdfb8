/*
 * Shows a drop zone that takes several images and a disabled one for a full quota. The files stay
 * in the state of the story, which reads only their names and uploads nothing.
 */
import { DropZone } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { stageLabel } from '../sample/stageLabel'

export function DropZoneStory() {
  // Passed as `onFiles` directly, so each call replaces the earlier list instead of adding to it.
  // The status line is left out while the list is empty.
  const [files, setFiles] = useState<readonly File[]>([])
  return (
    <div className="qv-stage col stretch" style={{ maxWidth: 560 }}>
      {stageLabel('Varsayılan')}
      <DropZone
        label="Emoji yükle"
        buttonLabel="Dosya seç"
        title="Emojileri buraya sürükle ya da seç"
        hint="PNG, JPG, WEBP veya GIF · en fazla 256 KB · birden çok dosya"
        accept="image/png,image/jpeg,image/webp,image/gif"
        multiple
        onFiles={setFiles}
      />
      {files.length > 0 && (
        <div role="status" className="qv-t-caption qv-c-3">
          Seçilen: {files.map((file) => file.name).join(', ')}
        </div>
      )}
      {stageLabel('Pasif (kota dolu)')}
      <DropZone
        label="Avatar yükle"
        buttonLabel="Dosya seç"
        title="Kota dolu"
        hint="Yeni dosya eklemek için önce birini sil."
        disabled
        onFiles={doNothing}
      />
    </div>
  )
}
