import { EmptyState } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useParams } from 'react-router'
import type { SalonView } from '../../core/domain/cinema'
import { useI18nNamespace } from '../../core/texts/i18n'
import { cinemaApi } from './api'
import { salonTitle } from './salonTexts'

/** One cinema salon: its door, and inside it the film and the people. */
export function SalonPage() {
  const { t } = useI18nNamespace('cinema')
  const { salonId = '' } = useParams()
  const [view, setView] = useState<SalonView | null>(null)
  useEffect(() => void cinemaApi.get(salonId).then(setView, () => setView(null)), [salonId])
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('gate.title')}>
      <EmptyState
        kind={view ? 'no-events' : 'not-found'}
        headingLevel={1}
        title={view ? salonTitle(t, view, view.members) : t('gate.missingTitle')}
        description={view ? null : t('gate.missingBody')}
      />
    </main>
  )
}
