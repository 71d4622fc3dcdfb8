import { EmptyState } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

/** Stands in the content area when an area has no page at the address. */
export function ShellNotFound() {
  const { t } = useTranslation('common')
  return (
    <main className="qv-panel qv-panel--content qv-main shell-center">
      <EmptyState
        kind="not-found"
        title={t('errors.notFoundTitle')}
        description={t('errors.notFoundBody')}
        action={
          <Link to="/home" className="qv-btn qv-btn--primary">
            {t('actions.goHome')}
          </Link>
        }
      />
    </main>
  )
}
