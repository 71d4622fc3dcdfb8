import { Button, joinClassNames } from '@kelva/ui'
import type { UseInfiniteQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useLoadMoreSentinel } from '../../core/hooks/useLoadMoreSentinel'
import { useApiErrorText } from '../../core/server/errorTexts'
import './loadMore.css'

interface LoadMoreProps {
  query: Pick<
    UseInfiniteQueryResult,
    'error' | 'hasNextPage' | 'isFetching' | 'isFetchingNextPage' | 'isFetchNextPageError'
  > & { fetchNextPage: () => unknown }
  label: string
  /** Loads more only by the button: for lists that a search may have shortened, or that are above something else. */
  byPress?: boolean
  /** Shown instead of the button while a page loads. */
  placeholder?: ReactNode
  /** For lists with words of their own for what can go wrong. */
  errorText?: (error: unknown) => string
  className?: string
}

/**
 * The end of a list with more pages: the next one is loaded when the reader comes near, or by the button. After a
 * failure it shows the reason and a button to retry; the loaded pages stay.
 */
export function LoadMore({ query, label, byPress = false, placeholder, errorText, className }: LoadMoreProps) {
  const { t } = useTranslation('common')
  const usualText = useApiErrorText()
  const { error, hasNextPage, isFetching, isFetchingNextPage, isFetchNextPageError, fetchNextPage } = query
  const loadNext = () => void fetchNextPage()
  const sentinel = useLoadMoreSentinel(!byPress && hasNextPage && !isFetching && !isFetchNextPageError, loadNext)
  if (!hasNextPage) return null
  const hasFailed = isFetchNextPageError && !isFetchingNextPage
  return (
    <div ref={sentinel} className={joinClassNames('load-more', className)}>
      {hasFailed && (
        <p role="alert" className="load-more-error">
          {(errorText ?? usualText)(error)}
        </p>
      )}
      {isFetchingNextPage && placeholder ? (
        placeholder
      ) : (
        <Button
          variant="ghost"
          icon={hasFailed ? 'refresh' : undefined}
          loading={isFetchingNextPage}
          onClick={loadNext}
        >
          {hasFailed ? t('actions.retry') : label}
        </Button>
      )}
    </div>
  )
}
