/*
 * Shows chips as a single-choice filter, as removable tokens and as a plain tag.
 */
import { Chip, type IconName } from '@kelva/ui'
import { useState } from 'react'
import { people } from '../sample/people'

/**
 * The label is at once the shown text, the React key and the value of the filter state, so labels
 * must differ.
 */
const FILTERS: { label: string; icon?: IconName }[] = [
  { label: 'Tümü' },
  { label: 'Oyun', icon: 'gamepad' },
  { label: 'Geliştirme', icon: 'code' },
]

export function ChipStory() {
  const [filter, setFilter] = useState('Oyun')
  // A token is removed by its text, so equal tokens would vanish together.
  const [tokens, setTokens] = useState([`from:${people.pirel.name}`])
  return (
    <div className="qv-stage">
      {FILTERS.map(({ label, icon }) => (
        <Chip key={label} icon={icon} selected={label === filter} onClick={() => setFilter(label)}>
          {label}
        </Chip>
      ))}
      {tokens.map((token) => (
        <Chip key={token} onRemove={() => setTokens((shown) => shown.filter((other) => other !== token))}>
          {token}
        </Chip>
      ))}
      <Chip tag>Fotoğraf</Chip>
    </div>
  )
}
