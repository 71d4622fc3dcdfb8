import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { keepAllInView } from './fixtures'
import { useLoadMoreSentinel } from './useLoadMoreSentinel'

function End({ enabled, loadMore }: { enabled: boolean; loadMore: () => void }) {
  return <div ref={useLoadMoreSentinel(enabled, loadMore)} />
}

test('a list that is still too short after a page continues to load', () => {
  keepAllInView()
  const loadMore = vi.fn()
  const { rerender } = render(<End enabled loadMore={loadMore} />)
  rerender(<End enabled={false} loadMore={loadMore} />)
  expect(loadMore).toHaveBeenCalledTimes(1)
  rerender(<End enabled loadMore={loadMore} />)
  expect(loadMore).toHaveBeenCalledTimes(2)
  vi.unstubAllGlobals()
})
