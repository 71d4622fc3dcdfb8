import { afterEach } from 'vitest'

afterEach(async () => {
  // Tests of rules and of the server draw nothing, and should not pay for what takes drawn things away.
  if (globalThis.document?.body.childElementCount) (await import('@testing-library/react')).cleanup()
  globalThis.localStorage?.clear()
  globalThis.sessionStorage?.clear()
})
