/** A board on which two people arrange their cards. */
import type { Locator, Page } from '@playwright/test'
import { expect, pickUp, test } from './platform'

const card = (page: Page, title: string) => page.getByRole('button', { name: title, exact: true })
const column = (page: Page, name: string) =>
  page.getByRole('region', { name: new RegExp(`^${name}, `) }).locator('.board-card-title')

/** Moves the pointer in steps, with pauses, as a hand does. */
async function drag(page: Page, title: string, onto: Locator, place: 'before' | 'below' | 'level' = 'before') {
  await card(page, title).scrollIntoViewIfNeeded()
  const [from, to] = [await card(page, title).boundingBox(), await onto.boundingBox()]
  await page.mouse.move(from!.x + 60, from!.y + 12)
  await page.mouse.down()
  await page.mouse.move(from!.x + 80, from!.y + 20, { steps: 4 })
  const height = { before: to!.y + 12, below: to!.y + to!.height + 12, level: from!.y + 20 }[place]
  await page.mouse.move(to!.x + 60, height, { steps: 12 })
  await expect(page.locator('.is-overlay')).toBeVisible()
  await page.mouse.up()
}

test('cards are moved by mouse and by keyboard, others see them there, and a refused move is undone', async ({
  visit,
  controls,
}) => {
  const { id, boards } = (await controls.world()).communities['Kuzey Işığı']!
  const path = `/c/${id}/boards/${boards['Bahar Turnuvası']}`
  const [deniz, ece] = await Promise.all([visit('deniz', path), visit('ece', path)])
  await expect(column(ece, 'Bitti')).toHaveText(['Kayıt formunu aç', 'Haritaları seç'])

  await drag(deniz, 'Ödül listesini kesinleştir', card(deniz, 'Haritaları seç'))
  const done = ['Kayıt formunu aç', 'Ödül listesini kesinleştir', 'Haritaları seç']
  for (const page of [deniz, ece]) await expect(column(page, 'Bitti')).toHaveText(done)
  await expect(deniz.getByRole('dialog')).toHaveCount(0)
  await drag(deniz, 'Turnuva sonrası anket soruları', card(deniz, 'Haritaları seç'), 'below')
  await expect(column(ece, 'Bitti')).toHaveText([...done, 'Turnuva sonrası anket soruları'])

  await card(deniz, 'Sunucu gecikmesini ölç').focus()
  await pickUp(deniz)
  await expect(deniz.locator('.board-card.is-overlay')).toBeVisible()
  await deniz.keyboard.press('ArrowRight')
  await expect(deniz.getByRole('status').filter({ hasText: /Bitti.* \d+\. sıra/ })).toBeAttached()
  await deniz.keyboard.press('Enter')
  await expect(column(ece, 'Bitti')).toHaveCount(5)
  await expect(card(deniz, 'Sunucu gecikmesini ölç')).toBeFocused()
  await deniz.keyboard.press('Enter')
  await expect(deniz.getByRole('dialog', { name: '“Bitti” sütununda' })).toBeVisible()
  await deniz.keyboard.press('Escape')
  await expect(deniz.getByRole('dialog')).toHaveCount(0)

  await controls.refuse({ method: 'POST', path: '*/move', times: 1 }, 500)
  await drag(deniz, 'Hakem eşleşmelerini yaz', card(deniz, 'Yayın afişini hazırla'))
  await expect(deniz.getByText('Kart taşınamadı')).toBeVisible()
  await expect(column(deniz, 'Yapılacak')).toContainText(['Hakem eşleşmelerini yaz'])

  await deniz.getByRole('textbox', { name: 'Kartlarda ara' }).fill('ödül')
  await deniz.getByRole('button', { name: 'Kart ekle' }).first().click()
  await deniz.getByRole('textbox', { name: 'Kart başlığı' }).fill('Kupayı al')
  await deniz.keyboard.press('Enter')
  await expect(deniz.getByText('Kart eklendi; filtreler onu gizliyor')).toBeVisible()

  await ece.setViewportSize({ width: 390, height: 844 })
  await ece.getByRole('textbox', { name: 'Kartlarda ara' }).fill('haritaları')
  await expect(card(ece, 'Haritaları seç')).toBeInViewport()
})

test('a card dropped on a day of the calendar is due on that day, and loses its date when dropped beside it', async ({
  visit,
  controls,
}) => {
  const { id, boards } = (await controls.world()).communities['Kuzey Işığı']!
  const page = await visit('deniz', `/c/${id}/boards/${boards['Bahar Turnuvası']}?view=calendar`)
  const undated = page.getByRole('region', { name: 'Tarihsiz kartlar' })
  await page.getByRole('button', { name: 'Sonraki ay' }).click()
  const day = page.getByRole('cell', { name: /^28 / })
  await drag(page, 'Hakem eşleşmelerini yaz', day)
  await expect(day).toHaveAccessibleName(/, 1 kart$/)
  await expect(undated.getByRole('button')).toHaveCount(2)
  await drag(page, 'Hakem eşleşmelerini yaz', undated, 'level')
  await expect(undated.getByRole('button')).toHaveCount(3)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})
