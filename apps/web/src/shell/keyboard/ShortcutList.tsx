import { Keycap } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { workingShortcuts } from './shortcutHelp'
import './keyboard.css'

/** The built-in shortcuts with their keys. */
export function ShortcutList() {
  const { t } = useTranslation('shell')
  const [shortcuts] = useState(workingShortcuts)
  return (
    <ul className="kb-shortcuts">
      {shortcuts.map(({ id, keys }) => (
        <li key={id}>
          <span>{t(`shortcuts.${id}`)}</span>
          <Keycap keys={keys} />
        </li>
      ))}
    </ul>
  )
}
