/*
 * Shows two controlled sliders of different widths, one with its own value format and one without.
 */
import { Slider } from '@kelva/ui'
import { useState } from 'react'

/**
 * Turkish writes the percent sign first, so 70 becomes "%70".
 */
const percent = (value: number) => `%${value}`

export function SliderStory() {
  const [volume, setVolume] = useState(70)
  const [sensitivity, setSensitivity] = useState(30)
  return (
    <div className="qv-stage">
      <Slider label="Çıkış sesi" width={220} value={volume} onValueChange={setVolume} format={percent} />
      <Slider label="Giriş hassasiyeti" width={160} value={sensitivity} onValueChange={setSensitivity} />
    </div>
  )
}
