/*
 * Shows one `IconButton` for each look: plain, hovered, active, with a dot, danger, small, large,
 * round and disabled. The hover look is set by a prop, so it shows without a pointer. No button
 * has a handler.
 */
import { IconButton } from '@kelva/ui'

export function IconButtonStory() {
  return (
    <div className="qv-stage">
      <IconButton icon="thread" label="Akışlar" />
      <IconButton icon="bell" label="Bildirimler" state="hover" />
      <IconButton icon="members" label="Üyeler" active />
      <IconButton icon="inbox" label="Gelen kutusu" dot />
      <IconButton icon="mic-off" label="Mikrofon" danger />
      <IconButton icon="settings" label="Ayarlar" size="sm" />
      <IconButton icon="more" label="Daha fazla" size="lg" />
      <IconButton icon="plus" label="Ekle" round />
      <IconButton icon="pin" label="Sabitle" disabled />
    </div>
  )
}
