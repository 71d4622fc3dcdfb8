/*
 * Lays out the button variants on one stage and the sizes and states on another. All the buttons
 * are fixed except the save button, which plays a short loading phase when pressed.
 */
import { Button, Icon, Split } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { stageLabel } from '../sample/stageLabel'

/**
 * How long a press keeps the button loading, in milliseconds.
 */
const SAVE_MS = 1200

export function ButtonStory() {
  return (
    <>
      <div className="qv-stage">
        {stageLabel('Varyantlar')}
        <Button icon="voice-channel">Sese katıl</Button>
        <Button variant="secondary" icon="invite">
          Davet et
        </Button>
        <Button variant="ghost">Vazgeç</Button>
        <Button variant="success" icon="voice-channel">
          Katıl
        </Button>
        <Button variant="accent-soft" icon="check">
          İlgileniyorsun
        </Button>
        <Button variant="danger" icon="delete">
          Kanalı sil
        </Button>
        <Button variant="danger-ghost">Topluluktan ayrıl</Button>
      </div>
      <div className="qv-stage">
        {stageLabel('Boyut ve durum')}
        <Button size="sm">Küçük</Button>
        <Button>Orta</Button>
        <Button size="lg">Büyük</Button>
        <Button state="hover">Hover</Button>
        <SaveButton />
        <Button disabled>Pasif</Button>
        <Split>
          <Button icon="stream">Yayın başlat</Button>
          <Button aria-label="Kalite">
            <Icon name="chevron-down" size={16} />
          </Button>
        </Split>
      </div>
    </>
  )
}

/**
 * Holds its own state, so a press renders this button again and not the two stages around it.
 */
function SaveButton() {
  const [saving, setSaving] = useState(false)
  useEffect(() => {
    // The effect also runs on mount and after saving ends, when there is nothing to time.
    if (!saving) return
    // `setTimeout` hands its third argument to the callback, so this calls `setSaving(false)`
    // after the delay.
    const timer = setTimeout(setSaving, SAVE_MS, false)
    // Clears the timer if the story is unmounted while it is still saving.
    return () => clearTimeout(timer)
  }, [saving])
  return (
    <Button loading={saving} onClick={() => setSaving(true)}>
      {saving ? 'Kaydediliyor' : 'Kaydet'}
    </Button>
  )
}
