/*
 * Shows one set of images in two lightboxes: the first is inline and stays open, the second opens
 * from the button. Both read and set the same index, so paging in one also moves the other.
 */
import { Button, Lightbox } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { LIGHTBOX_IMAGES } from '../sample/media'

export function LightboxStory() {
  const [index, setIndex] = useState(0)
  const [open, setOpen] = useState(false)
  const shared = { items: LIGHTBOX_IMAGES, index, onIndexChange: setIndex }
  return (
    <div className="qv-stage col stretch">
      <Lightbox {...shared} open inline onJump={doNothing} />
      <div>
        <Button variant="secondary" onClick={() => setOpen(true)}>
          Tam ekran aç
        </Button>
      </div>
      <Lightbox {...shared} open={open} onOpenChange={setOpen} />
    </div>
  )
}
