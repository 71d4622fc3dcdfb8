/*
 * Loads the next page of an infinite query at the press of a button, which shows the loading state
 * meanwhile.
 */
import { Button } from '@kelva/ui'
import type { UseInfiniteQueryResult } from '@tanstack/react-query'
import { useMarketText } from '../useMarketText'

interface MoreButtonProps {
  /**
   * Just the fields used here, so the button does not depend on what the pages hold.
   */
  query: Pick<UseInfiniteQueryResult, 'hasNextPage' | 'isFetchingNextPage' | 'fetchNextPage'>
}

/** The way to a list's next page, while there is one. */
export function MoreButton({ query: { hasNextPage, isFetchingNextPage, fetchNextPage } }: MoreButtonProps) {
  const { t } = useMarketText()
  if (!hasNextPage) return null
  return (
    <Button
      size="sm"
      variant="secondary"
      className="eco-more"
      loading={isFetchingNextPage}
      onClick={() => void fetchNextPage()}
    >
      {t('more')}
    </Button>
  )
}
