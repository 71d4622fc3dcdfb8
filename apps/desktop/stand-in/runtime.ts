/** What every part of the simulated runtime needs: the browser, and whether the runtime is ready. */
import { EventEmitter } from 'node:events'
import type { Chromium } from './chromium'

let browser: Chromium | undefined

export const isReady = () => browser !== undefined

export function chromium(): Chromium {
  if (!browser) throw new Error('The runtime is not ready yet')
  return browser
}

export const useChromium = (started: Chromium) => {
  browser = started
}

/** Informs `app` about new pages, closed windows, and windows that refused to close. */
export const runtimeEvents = new EventEmitter<{ page: [unknown]; closed: []; refused: [] }>()
