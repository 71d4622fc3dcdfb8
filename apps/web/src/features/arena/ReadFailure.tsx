import { Button, EmptyState } from '@kelva/ui'
import { ApiError } from '../../core/server/api'
import { useArenaText } from './arenaText'

interface ReadFailureProps {
  error: unknown
  onRetry: () => void
  headingLevel?: 1 | 2
}

/** In place of a team that could not be read: it is not there for the user, or nobody could be asked. */
export function ReadFailure({ error, onRetry, headingLevel }: ReadFailureProps) {
  const { t } = useArenaText()
  const isRefused = error instanceof ApiError && error.status >= 400 && error.status < 500
  if (isRefused) {
    return (
      <EmptyState
        kind="not-found"
        headingLevel={headingLevel}
        title={t('session.missing')}
        description={t('session.missingBody')}
      />
    )
  }
  return (
    <EmptyState
      kind="server-error"
      headingLevel={headingLevel}
      title={t('loadError')}
      description={error instanceof ApiError && error.message ? error.message : undefined}
      action={<Button onClick={onRetry}>{t('retry')}</Button>}
    />
  )
}
