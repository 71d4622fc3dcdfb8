import { EmptyState } from '@kelva/ui'
import { ApiError } from '../../core/server/api'
import { ArenaLoadError } from './ArenaLoadError'
import { useArenaText } from './arenaText'

interface ReadFailureProps {
  error: unknown
  onRetry: () => void
}

/** In place of a team that could not be read: it is not there for the user, or nobody could be asked. */
export function ReadFailure({ error, onRetry }: ReadFailureProps) {
  const { t } = useArenaText()
  const isRefused = error instanceof ApiError && error.status >= 400 && error.status < 500
  if (!isRefused) return <ArenaLoadError onRetry={onRetry} />
  return <EmptyState kind="not-found" title={t('session.missing')} description={t('session.missingBody')} />
}
