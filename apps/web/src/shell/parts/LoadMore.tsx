import { Button } from '@kelva/ui/index'
import type { UseInfiniteQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { useLoadMoreSentinel } from '../../core/hooks/useLoadMoreSentinel'

interface LoadMoreProps {
  query: Pick<
    UseInfiniteQueryResult,
    'hasNextPage' | 'isFetching' | 'isFetchingNextPage' | 'isFetchNextPageError' | 'fetchNextPage'
  >
  label: string
  /** Stands in place of the button while a page loads. */
  placeholder?: ReactNode
  className?: string
}

/** The end of a list that goes on: the next page comes when the reader comes near, or by the button after a failure. */
export function LoadMore({ query, label, placeholder, className }: LoadMoreProps) {
  const { hasNextPage, isFetching, isFetchingNextPage, isFetchNextPageError, fetchNextPage } = query
  const sentinel = useLoadMoreSentinel(hasNextPage && !isFetching && !isFetchNextPageError, () => void fetchNextPage())
  if (!hasNextPage) return null
  return (
    <div ref={sentinel} className={className}>
      {isFetchingNextPage && placeholder ? (
        placeholder
      ) : (
        <Button variant="ghost" loading={isFetchingNextPage} onClick={() => void fetchNextPage()}>
          {label}
        </Button>
      )}
    </div>
  )
}
