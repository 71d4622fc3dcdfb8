import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useLoadMoreSentinel } from './useLoadMoreSentinel'

function End({ enabled, loadMore }: { enabled: boolean; loadMore: () => void }) {
  return <div ref={useLoadMoreSentinel(enabled, loadMore)} />
}

test('a list that is still too short after a page continues to load', () => {
  // The end of the list stays in view, so only a new observer tells of it again.
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(private readonly tell: (entries: { isIntersecting: boolean }[]) => void) {}
      observe() {
        this.tell([{ isIntersecting: true }])
      }
      disconnect() {}
    },
  )
  const loadMore = vi.fn()
  const { rerender } = render(<End enabled loadMore={loadMore} />)
  rerender(<End enabled={false} loadMore={loadMore} />)
  expect(loadMore).toHaveBeenCalledTimes(1)
  rerender(<End enabled loadMore={loadMore} />)
  expect(loadMore).toHaveBeenCalledTimes(2)
  vi.unstubAllGlobals()
})
