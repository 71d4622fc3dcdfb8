import { Button, EmptyState } from '@kelva/ui'
import { useArenaText } from './arenaText'

/** In place of a part of the arena that could not be read, which is not the same as there being nothing. */
export function ArenaLoadError({ onRetry }: { onRetry: () => unknown }) {
  const { t } = useArenaText()
  return (
    <EmptyState
      kind="server-error"
      size={120}
      headingLevel={3}
      title={t('loadError')}
      description={null}
      action={
        <Button variant="secondary" icon="refresh" onClick={() => void onRetry()}>
          {t('retry')}
        </Button>
      }
    />
  )
}
