import type { Locator } from '@playwright/test'
import { SAMPLE_PASSWORD } from '../sandbox/src/index'
import { expect, test } from './platform'

test('people who use the keyboard keep their place when the focused element disappears', async ({
  page,
  controls,
  visit,
}) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kuzey Işığı']!
  const main = page.getByRole('main')
  const press = async (control: Locator, key = 'Enter') => {
    // One that still waits for its list takes no focus.
    await expect(control).toBeEnabled()
    await control.focus()
    await page.keyboard.press(key)
  }
  const button = (name: string, area: Locator = main) => area.getByRole('button', { name, exact: true })
  /** A message's buttons appear when it has the focus. */
  const pressOn = async (message: Locator, name: string) => {
    await message.focus()
    await press(button(name, message))
  }
  const confirm = (name: string) => press(button(name, page.getByRole('dialog')))
  const write = async (text: string) => {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
    const message = page.getByRole('article').filter({ hasText: text })
    await expect(message).not.toHaveAttribute('aria-busy')
    return message
  }

  await page.goto('/login?next=/messages')
  await page.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  await page.getByRole('textbox').first().fill('deniz')
  await page.locator('[type="password"]').fill(SAMPLE_PASSWORD)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('main', { name: 'Mesajlar' })).toBeFocused()

  // A page says its name where the focus does not.
  const sidebar = page.locator('#shell-nav')
  await press(sidebar.getByRole('link', { name: 'Arkadaşlar' }))
  await expect(page.locator('.shell-hosts [role="status"]')).toHaveText('Arkadaşlar')

  // A conversation's row, then a call.
  await press(button('Baran Çelik ile sohbeti kapat', sidebar))
  await expect(sidebar.getByRole('link', { name: 'Hafta Sonu Planı' })).toBeFocused()
  await press(sidebar.getByRole('link', { name: 'Ece Yıldız' }))
  const box = page.getByRole('textbox', { name: /mesaj gönder/ })
  await expect(box).toBeFocused()
  await press(button('Sesli arama başlat'))
  await expect(button('Ayrıl')).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(box).toBeFocused()

  // A message and what belongs to it.
  const [first, second] = [await write('Birinci'), await write('İkinci')]
  await pressOn(second, 'Yanıtla')
  await expect(page.getByRole('status').filter({ hasText: 'Yanıtlanıyor: Deniz Aydın' })).toBeAttached()
  await expect(box).toBeFocused()
  await press(button('Yanıtı iptal et'))
  await expect(box).toBeFocused()
  await pressOn(second, 'Tepki: 🔥')
  await expect(button('Tepki: 🔥', second)).toHaveAttribute('aria-pressed', 'true')
  await press(button('🔥 tepkisi, 1', second))
  await expect(second).toBeFocused()
  await pressOn(second, 'Tepki ekle')
  await expect(page.getByRole('combobox', { name: 'Emoji ara' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(second).toBeFocused()
  await pressOn(first, 'Daha fazla')
  await press(page.getByRole('menuitem', { name: 'Mesajı sil' }))
  await confirm('Sil')
  await expect(first).toHaveCount(0)
  await expect(second).toBeFocused()

  // What speaks has the focus on what sends it, and the text comes next.
  await press(button('Sesli mesaj kaydet'))
  await expect(button('Sesli mesajı gönder')).toBeFocused()
  await expect(page.getByRole('timer')).toContainText('0:01')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('group', { name: 'Sesli mesaj', exact: true })).toBeVisible()
  await expect(box).toBeFocused()

  // A poll, whose options tell which one is the own vote.
  await page.goto(`/c/${id}/${channels.genel}`)
  const poll = page.getByRole('group', { name: 'Anket' }).last()
  await press(poll.getByRole('button', { name: /^19/ }))
  await expect(poll.locator(':focus')).toContainText('19.00 (senin oyun)')
  await expect(poll.getByRole('status')).toHaveText('senin oyun: 19.00')

  // In a low window the user's own panel lies over the end of the channels.
  await page.setViewportSize({ width: 1280, height: 600 })
  const lowest = sidebar.getByRole('link', { name: 'Turnuva Sahnesi' })
  await lowest.focus()
  const [seen, panel] = [await lowest.boundingBox(), await sidebar.locator('.shell-user').boundingBox()]
  expect(seen!.y + seen!.height).toBeLessThanOrEqual(panel!.y)

  // A device's session, and the settings themselves.
  await visit('deniz')
  await press(button('Kullanıcı ayarları', sidebar))
  await press(page.getByRole('link', { name: 'Cihazlar' }))
  const devices = button('Çıkış yap')
  await devices.first().focus()
  const others = await devices.count()
  // Held down for longer than it takes until the next device has the focus.
  for (const _ of Array(30)) {
    await page.keyboard.down('Enter')
    await page.waitForTimeout(30)
  }
  await page.keyboard.up('Enter')
  await expect(devices.first()).toBeFocused()
  await expect(devices).toHaveCount(others - 1)
  await page.keyboard.press('Escape')
  await expect(box).toBeFocused()

  // An address that is shown only once.
  await page.goto(`/c/${id}/channels/${channels.genel}/settings/integrations`)
  await press(button('Yeni webhook'))
  await page.keyboard.type('Haberci')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog', { name: 'Webhook oluşturuldu' }).locator(':focus')).toBeVisible()
})
