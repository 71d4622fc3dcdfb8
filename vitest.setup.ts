import { cleanup } from '@testing-library/react'
import { afterEach } from 'vitest'

// Dates in tests read the same on every developer's machine.
process.env.TZ = 'Europe/Istanbul'

afterEach(() => {
  cleanup()
  // Tests of the server run without a page.
  globalThis.localStorage?.clear()
  globalThis.sessionStorage?.clear()
})
