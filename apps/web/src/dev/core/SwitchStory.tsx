import { Checkbox, RadioMark, Switch } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'

export function SwitchStory() {
  const [noise, setNoise] = useState(true)
  const [echo, setEcho] = useState(false)
  const [ticked, setTicked] = useState(true)
  return (
    <div className="qv-stage">
      <Switch label="Gürültü engelleme" checked={noise} onCheckedChange={setNoise} />
      <Switch label="Yankı giderme" checked={echo} onCheckedChange={setEcho} />
      <Switch label="Pasif" checked disabled />
      <Checkbox label="Seçili" checked={ticked} onCheckedChange={setTicked} />
      {/* Can be focused and pressed, but its state belongs to the caller, who does not change it. */}
      <Checkbox label="Seçili değil" checked={false} onCheckedChange={doNothing} />
      <RadioMark label="Seçili seçenek" checked />
      <RadioMark label="Seçenek" />
    </div>
  )
}
