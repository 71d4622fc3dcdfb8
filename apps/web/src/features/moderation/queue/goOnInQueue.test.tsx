/*
 * Checks which button goOnInQueue focuses in a queue that runs from the newest id to the oldest.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { goOnInQueue } from './goOnInQueue'

// Each row gives the ids shown, the starting id, isDone and the focused button's text. From 100,
// when done, 99 is the first lower id; in 102, 101, 100 none is lower, so the nearest newer one,
// 101, is taken.
test.each([
  ['a report that was looked at', ['101', '100', '99'], '100', false, '100'],
  ['one that has left the queue', ['101', '99'], '100', false, '99'],
  ['one that is being dismissed', ['101', '100', '99'], '100', true, '99'],
  ['the oldest one', ['102', '101', '100'], '100', true, '101'],
  ['the last one', ['100'], '100', true, 'open'],
  ['a person who is in no report', ['101', '100'], null, false, '101'],
])('after %s, the focus goes to the right place in the queue', (_, shown, from, isDone, expected) => {
  const { container } = render(
    <>
      <button type="button" role="radio" aria-checked tabIndex={0}>
        open
      </button>
      {shown.map((id) => (
        <div key={id} data-report={id}>
          <div className="mod-report-actions">
            <button type="button">{id}</button>
          </div>
        </div>
      ))}
    </>,
  )
  goOnInQueue(container, from, isDone)
  expect(document.activeElement?.textContent).toBe(expected)
})
