import { keepFocus } from '@kelva/ui/keepFocus'
import { configure } from '@testing-library/react'
import { afterEach, beforeEach } from 'vitest'

// Lazily loaded layers take their time on a busy machine.
configure({ asyncUtilTimeout: 10_000 })

// Installed on every page, as in the application.
let stopKeeping: () => void
beforeEach(() => {
  stopKeeping = keepFocus()
})
afterEach(() => stopKeeping())
