import { Message } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

const AGO_MS = 4 * 60_000

const sample = (id: string, name: string, art: string, roleColor: string): PersonView => ({
  id,
  name,
  avatar: { src: null, art },
  status: 'online',
  roleColor,
})
const PREVIEW_AUTHORS = [
  sample('preview-1', 'Defne', 'orchid', 'role-violet'),
  sample('preview-2', 'Kaan', 'tide', 'role-mint'),
]

/** Two messages with the present settings. */
export function AppearancePreview({ isCompact }: { isCompact: boolean }) {
  const { t } = useTranslation('settings')
  const [now] = useState(Date.now)
  const [first, second] = PREVIEW_AUTHORS as [PersonView, PersonView]
  const density = isCompact ? 'is-compact' : undefined
  return (
    <figure className="us-preview" aria-label={t('appearance.previewLabel')} inert>
      <figcaption className="qv-t-micro qv-c-3">{t('appearance.preview')}</figcaption>
      <Message author={first} timestamp={new Date(now - AGO_MS)} className={density}>
        {t('appearance.previewMessage1')}
      </Message>
      <Message author={second} timestamp={new Date(now)} mention className={density}>
        {t('appearance.previewMessage2')}
      </Message>
    </figure>
  )
}
