import { Banner, Button } from '@kelva/ui'
import { Component, type ReactNode, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { FAILURE_STANDS_MS, PageLoadError } from '../../core/routes/staleChunk'

interface BoundaryState {
  error: unknown
}

/** Keeps the settings in place when the code of one section cannot be loaded. */
export class SectionBoundary extends Component<{ children: ReactNode }, BoundaryState> {
  override state: BoundaryState = { error: null }

  static getDerivedStateFromError(error: unknown): BoundaryState {
    return { error }
  }

  override render() {
    const { error } = this.state
    if (error === null) return this.props.children
    // Everything else is a fault that the whole page has to tell of.
    if (!(error instanceof PageLoadError)) throw error
    return <LoadFailure onRetry={() => this.setState({ error: null })} />
  }
}

function LoadFailure({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation('settings')
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const tryAgain = () => {
      clearTimeout(timer)
      timer = setTimeout(onRetry, FAILURE_STANDS_MS)
    }
    window.addEventListener('online', tryAgain)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('online', tryAgain)
    }
  }, [onRetry])
  return (
    <Banner
      tone="danger"
      icon="warning"
      action={
        <Button size="sm" variant="secondary" icon="refresh" onClick={onRetry}>
          {t('retry')}
        </Button>
      }
    >
      {t('loadFailed')}
    </Banner>
  )
}
