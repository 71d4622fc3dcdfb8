/*
 * Shows three segmented controls, each with its own state: one with plain strings, one with
 * labelled values and one with icons.
 */
import { Segmented, type SegmentedOption } from '@kelva/ui'
import { useState } from 'react'

/**
 * Plain strings serve as value and label in one, so the state holds the shown text.
 */
const QUALITIES = ['720p', '1080p', 'Otomatik']
const DENSITIES: SegmentedOption[] = [
  { value: 'cozy', label: 'Rahat' },
  { value: 'compact', label: 'Sıkı' },
]
const LAYOUTS: SegmentedOption[] = [
  { value: 'grid', label: 'Izgara', icon: 'grid' },
  { value: 'list', label: 'Liste', icon: 'list' },
]

export function SegmentedStory() {
  // Each starting value must be among the options of its control, or no segment would match it.
  const [quality, setQuality] = useState('1080p')
  const [density, setDensity] = useState('cozy')
  const [layout, setLayout] = useState('grid')
  return (
    <div className="qv-stage">
      <Segmented label="Kalite" options={QUALITIES} value={quality} onValueChange={setQuality} />
      <Segmented label="Yoğunluk" options={DENSITIES} value={density} onValueChange={setDensity} />
      <Segmented label="Düzen" options={LAYOUTS} value={layout} onValueChange={setLayout} />
    </div>
  )
}
