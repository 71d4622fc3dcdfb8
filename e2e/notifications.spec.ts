/*
 * Covers notifications in the bell's list, on a phone and under a finger. The first test keeps two
 * devices of one person open, so that reading on one has to show on the other. Both tests end by
 * asking the server's log what was really sent, since a repeated request would not be visible on
 * the page.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, PHONE, test } from './platform'

const bell = (page: Page) => page.getByRole('button', { name: /^Bildirimler/ })
const rowOf = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text })

test('a mention is answered from the bell, once, and read on the other device too; the next leads to its thread', async ({
  visit,
  controls,
}) => {
  const [page, phone] = await Promise.all([visit('deniz', '/saved'), visit('deniz', '/notifications', PHONE)])
  await expect(rowOf(phone, 'senden bahsetti')).toContainText('Okunmamış')
  await bell(page).focus()
  await page.keyboard.press('Enter')
  const mention = rowOf(page, 'Zeynep Öztürk senden bahsetti')
  await mention.getByRole('button', { name: 'Yanıtla' }).press('Enter')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('textbox', { name: /yanıt yaz/ })).toBeHidden()
  // Works only if Escape has returned the focus to the reply button.
  await page.keyboard.press('Enter')
  // A press beside the list closes it, and the answer waits there.
  await page.keyboard.type('Geliyor')
  await page.mouse.click(5, 5)
  await bell(page).click()
  await mention.getByRole('button', { name: 'Yanıtla' }).click()
  // Goes on after the kept draft: "Geliyor" and "um!" make "Geliyorum!", so the caret has to be at
  // the end.
  await page.keyboard.type('um!')
  await expect(page.getByRole('textbox', { name: /yanıt yaz/ })).toHaveValue('Geliyorum!')
  const messages = { method: 'POST', path: '/channels/*/messages' }
  // Only the answer is lost, so the page cannot know whether its message arrived and has to offer
  // another try.
  const lost = await controls.cut(messages, 'answer')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alert')).toBeVisible()
  await lost.remove()
  await page.keyboard.press('Enter')
  await expect(page.getByText('Yanıtın gönderildi.')).toBeVisible()
  const sent = (await controls.log()).requests.filter(({ method, path }) => method === 'POST' && /messages$/.test(path))
  const nonces = sent.map(({ body }) => (body as { nonce: string }).nonce)
  // Holds only for exactly two requests with the same nonce, by which the second can be recognised
  // as a repetition of the first.
  expect(nonces).toEqual([nonces[1], nonces[0]])
  await expect(mention).not.toContainText('Okunmamış')
  await expect(rowOf(phone, 'senden bahsetti')).not.toContainText('Okunmamış')

  await rowOf(page, 'mesajını yanıtladı').click()
  await expect(page).toHaveURL(/\/threads\/\d+$/)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByText('Önce bulmaca gecesi yapalım!')).toBeVisible()
})

/** Drags a finger across an element. */
async function drag(page: Page, element: Locator, way: number) {
  const touch = await page.context().newCDPSession(page)
  const { x, y } = (await element.boundingBox())!
  const at = (moved: number) => ({ touchPoints: [{ x: x + 100 + moved, y: y + 12 }] })
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', ...at(0) })
  // Moves in four steps, as a finger would: a way of 120 passes 30, 60 and 90 pixels.
  for (const part of [0.25, 0.5, 0.75, 1]) {
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', ...at(way * part) })
  }
  // A finger that rests before it lifts makes no flick.
  await page.waitForTimeout(150)
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

test('a finger pushes a notification aside to read it; a smaller move neither reads nor opens it', async ({
  visit,
  controls,
}) => {
  const page = await visit('deniz', '/notifications', PHONE)
  const row = rowOf(page, 'senden bahsetti')
  await expect(row).toContainText('Okunmamış')
  await drag(page, row, 12)
  await drag(page, row, 60)
  await drag(page, row, 120)
  await expect(row).not.toContainText('Okunmamış')
  await expect(page).toHaveURL('/notifications')
  const reads = (await controls.log()).requests.filter(({ path }) => path.endsWith('/read'))
  // Three drags of 12, 60 and 120 pixels may cause one request between them.
  expect(reads).toHaveLength(1)
})
