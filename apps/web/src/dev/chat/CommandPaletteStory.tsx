/*
 * Shows the command palette twice, once fixed in the page and once as a dialog opened by button or
 * hotkey. Each has its own call of the palette hook, and both report what was picked to the same
 * line.
 */
import { Button, CommandPalette } from '@kelva/ui'
import { useState } from 'react'
import { usePaletteHotkey } from '../../shell/palette/usePaletteHotkey'
import { stageLabel } from '../sample/stageLabel'
import { useGalleryPalette } from './useGalleryPalette'

export function CommandPaletteStory() {
  const [picked, setPicked] = useState('')
  const [open, setOpen] = useState(false)
  const inline = useGalleryPalette(setPicked)
  const modal = useGalleryPalette(setPicked)

  // Every way of closing the dialog passes through here, so it opens with an empty query next
  // time.
  function show(next: boolean) {
    setOpen(next)
    if (!next) modal.onQueryChange('')
  }
  usePaletteHotkey(() => show(!open))

  return (
    <div className="qv-stage col stretch">
      <div>
        <Button variant="secondary" icon="search" onClick={() => show(true)}>
          Ara ya da komut çalıştır
        </Button>
      </div>
      {stageLabel('Ctrl K / ⌘K')}
      <div className="qv-t-caption qv-c-3" aria-live="polite">
        {picked && `Seçildi: ${picked}`}
      </div>
      <div style={{ maxWidth: 640 }}>
        <CommandPalette {...inline} inline open onOpenChange={() => inline.onQueryChange('')} closeOnSelect={false} />
      </div>
      <CommandPalette {...modal} open={open} onOpenChange={show} />
    </div>
  )
}
