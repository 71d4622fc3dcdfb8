/*
 * Shows icon buttons with the counts 0, 3 and 128; the last two also pass `unreadName`, which
 * turns 3 into 'Bildirimler, 3 okunmamış'.
 */
import { CountIconButton } from '@kelva/ui'

const unreadName = (count: number) => `Bildirimler, ${count} okunmamış`

export function CountIconButtonStory() {
  return (
    <div className="qv-stage" style={{ gap: 16 }}>
      <CountIconButton icon="inbox" label="Bildirimler" count={0} />
      <CountIconButton icon="inbox" label="Bildirimler" count={3} countLabel={unreadName} />
      <CountIconButton icon="bell" label="Bildirimler" count={128} countLabel={unreadName} />
    </div>
  )
}
