/*
 * Shows a bottom sheet as a preview and, below it, buttons that open four real layers: a sheet, an
 * action sheet and two side drawers. A single state names the open layer, so two can never be open
 * at once. The buttons set the name, and closing any layer sets it back to null.
 */
import { ActionSheet, Avatar, Button, Sheet, SheetPreview } from '@kelva/ui'
import { useState } from 'react'
import { SAMPLE_MESSAGE_ACTIONS } from '../sample/menus'
import { people } from '../sample/people'
import { stageLabel } from '../sample/stageLabel'
import './sheet.css'

type Layer = 'sheet' | 'actions' | 'left' | 'right'

const MEMBERS = [people.nuve, people.pirel, people.suvo]

export function SheetStory() {
  // Null means that all layers are closed. Four separate booleans would allow several to be open
  // together.
  const [shown, setShown] = useState<Layer | null>(null)
  // Only the buttons open a layer; each one reports that it was closed.
  const layer = (name: Layer) => ({
    open: shown === name,
    // A report of true is ignored, because opening happens through the buttons. For example, after
    // 'left' is set, the left drawer gets open as true and the others false; its report of false
    // then clears the state.
    onOpenChange: (open: boolean) => !open && setShown(null),
  })
  // All four layers stay in the tree and are steered by their open property, so each component
  // remains mounted while it is closed and can react to the change.
  return (
    <div className="qv-stage col" style={{ gap: 16 }}>
      {stageLabel('Önizleme · alt sayfa')}
      <SheetPreview
        title="Üyeler"
        footer={
          <Button size="sm" variant="ghost">
            Tümünü gör
          </Button>
        }
      >
        {MEMBERS.map((person) => (
          <div key={person.id} className="sample-member">
            <Avatar person={person} size={32} status="online" decorative />
            {person.name}
          </div>
        ))}
      </SheetPreview>
      {stageLabel('Gerçek sayfalar (sürükleyerek kapat)')}
      <div className="story-row">
        <Button variant="secondary" onClick={() => setShown('sheet')}>
          Alt sayfa aç
        </Button>
        <Button variant="secondary" onClick={() => setShown('actions')}>
          İşlem sayfası aç
        </Button>
        <Button variant="secondary" onClick={() => setShown('left')}>
          Sol çekmece
        </Button>
        <Button variant="secondary" onClick={() => setShown('right')}>
          Sağ çekmece
        </Button>
      </div>
      <Sheet
        {...layer('sheet')}
        title="Sabitlenmiş mesajlar"
        description="#genel-sohbet kanalında 2 sabitlenmiş mesaj var."
      >
        Tutamacı aşağı çekerek ya da arka plana dokunarak kapat.
      </Sheet>
      <ActionSheet {...layer('actions')} label="Mesaj işlemleri" items={SAMPLE_MESSAGE_ACTIONS} />
      <Sheet {...layer('left')} side="left" title="Kanallar">
        Sola kaydırarak kapat.
      </Sheet>
      <Sheet {...layer('right')} side="right" title="Üye listesi">
        Sağa kaydırarak kapat.
      </Sheet>
    </div>
  )
}
