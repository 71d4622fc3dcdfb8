/*
 * Sends made-up drop events through the page and checks which ones the window's listeners refuse.
 */
import { expect, test } from 'vitest'
import { refuseMissedFiles } from './missedFiles'

test('a file that is dropped beside everything does not replace the page; dragged text and taken files are left alone', () => {
  const stop = refuseMissedFiles()
  // A plain `Event` has no `dataTransfer`, so one is attached. `isTaken` cancels the event
  // beforehand, as a drop target would.
  const drop = (types: string[], isTaken = false) => {
    const event = Object.assign(new Event('drop', { bubbles: true, cancelable: true }), { dataTransfer: { types } })
    if (isTaken) event.preventDefault()
    document.body.dispatchEvent(event)
    return { isStopped: event.defaultPrevented, effect: (event.dataTransfer as { dropEffect?: string }).dropEffect }
  }
  expect(drop(['Files'])).toEqual({ isStopped: true, effect: 'none' })
  expect(drop(['text/plain'])).toEqual({ isStopped: false, effect: undefined })
  // Stopped by the test itself; the undefined effect shows that `refuse` kept out.
  expect(drop(['Files'], true)).toEqual({ isStopped: true, effect: undefined })
  stop()
})
