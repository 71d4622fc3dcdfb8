/*
 * Shows the action bar of a message and writes the last action used into a polite live region
 * below it, so screen readers hear it too. The `MORE` entries have no `onSelect`, so choosing one
 * leaves that text unchanged.
 */
import { type MenuEntry, MessageActions } from '@kelva/ui'
import { useState } from 'react'

const MORE: MenuEntry[] = [{ label: 'Düzenle' }, { label: 'Sabitle' }, '-', { label: 'Mesajı sil', danger: true }]

export function MessageActionsStory() {
  const [last, setLast] = useState('')
  return (
    <div className="qv-stage col">
      <div style={{ display: 'flex', alignItems: 'flex-start', height: 60 }}>
        <MessageActions
          onQuickReact={(emoji) => setLast(`Tepki: ${emoji}`)}
          onReact={() => setLast('Tepki ekle')}
          onReply={() => setLast('Yanıtla')}
          onThread={() => setLast('Akış oluştur')}
          moreItems={MORE}
        />
      </div>
      <div className="qv-t-caption qv-c-3" aria-live="polite">
        {last}
      </div>
    </div>
  )
}
