import { Button, EmptyState } from '@kelva/ui'
import { useMarketText } from '../useMarketText'

/** Shown when something could not be read, so that it does not look empty. */
export function ReadFailure({ onRetry }: { onRetry: () => void }) {
  const { t } = useMarketText()
  return (
    <EmptyState
      kind="server-error"
      action={
        <Button variant="secondary" onClick={onRetry}>
          {t('retry')}
        </Button>
      }
    />
  )
}
