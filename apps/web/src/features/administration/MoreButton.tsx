import { Button } from '@kelva/ui'
import type { UseInfiniteQueryResult } from '@tanstack/react-query'
import { useCommunitySettingsI18n } from '../../shell/parts/texts'
import './lists.css'

interface MoreButtonProps {
  query: Pick<UseInfiniteQueryResult, 'hasNextPage' | 'isFetchingNextPage' | 'fetchNextPage'>
}

/** Below a list that goes on. Nothing more is fetched unasked: a search may have made the list short. */
export function MoreButton({ query: { hasNextPage, isFetchingNextPage, fetchNextPage } }: MoreButtonProps) {
  const { t } = useCommunitySettingsI18n()
  if (!hasNextPage) return null
  return (
    <div className="adm-more">
      <Button variant="ghost" loading={isFetchingNextPage} onClick={() => void fetchNextPage()}>
        {t('states.loadMore')}
      </Button>
    </div>
  )
}
