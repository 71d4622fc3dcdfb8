import { vi } from 'vitest'

/** Every observed element is in view. An observer reports it only once, when it begins to observe. */
export function keepAllInView() {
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
}
