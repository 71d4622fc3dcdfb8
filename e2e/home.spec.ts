import type { Page } from '@playwright/test'
import { expect, PHONE, test } from './platform'

const section = (page: Page, name: string) => page.getByRole('region', { name })
const homeRead = { method: 'GET', path: '/users/@me/home' }

test('a friend’s news appears on the home page by itself, and a click leads to it', async ({ visit, controls }) => {
  const page = await visit('deniz')
  await expect(page.getByRole('heading', { level: 1, name: /, Deniz Aydın\.$/ })).toBeVisible()
  const friends = page.getByRole('list', { name: /^Çevrimiçi arkadaşlar/ })
  await expect(
    friends.getByRole('button', { name: 'Zeynep Öztürk, Gökyüzü Adaları oynuyor. Mesaj gönder' }),
  ).toBeVisible()

  const friend = await visit('ece')
  await expect(friends.getByRole('button', { name: /^Ece Yıldız, çevrimiçi/ })).toBeVisible()
  const conversation = section(friend, 'Sohbete devam et').getByRole('button', { name: /^Çev\S+ Deniz Aydın/ })
  await conversation.press('Enter')
  await friend.getByRole('textbox', { name: /Deniz Aydın/ }).fill('Bu akşam film?')
  await friend.keyboard.press('Enter')
  const news = section(page, 'Sohbete devam et').getByRole('button', { name: /Ece Yıldız.*Bu akşam film\?/ })
  await expect(news.getByRole('img', { name: '1 okunmamış mesaj' })).toBeVisible()
  await news.click()
  await expect(page).toHaveURL(/\/messages\/\d+$/)
  // The home page, which stays until the conversation has loaded, shows the same words.
  await expect(page.getByRole('textbox', { name: /Ece Yıldız/ })).toBeVisible()
  await expect(page.getByText('Bu akşam film?').last()).toBeVisible()
  await page.goBack()
  await expect(news).toBeVisible()
  // Pressed twice, an icon of the rail is still one step back.
  const messages = page.getByRole('button', { name: /^Direkt mesajlar/ })
  await messages.click()
  await expect(page).toHaveURL(/\/messages$/)
  await messages.click()
  await page.goBack()
  await expect(news).toBeVisible()
  await expect(news.getByRole('img', { name: /okunmamış/ })).toHaveCount(0)

  // Interest shows before the server has heard of it.
  const event = page.locator('.qv-event', { hasText: 'Film Gecesi' })
  await controls.delay({ method: 'PUT', path: '/events/*/interested' }, 1000, 'request')
  await event.getByRole('button', { name: 'İlgileniyorum' }).click()
  await expect(event).toContainText('3 ilgileniyor')
})

test('a home page that fails to load says so and can be tried again; without a network the loaded one stays', async ({
  visit,
  controls,
}) => {
  const refusal = await controls.refuse(homeRead, 500)
  const page = await visit('ada', '/home', PHONE)
  await expect(page.getByRole('heading', { name: 'Bir şeyler ters gitti' })).toBeVisible()
  await refusal.remove()
  await page.getByRole('button', { name: 'Tekrar dene' }).click()
  await expect(section(page, 'Önerilen topluluklar')).toBeVisible()
  await page.context().setOffline(true)
  await expect(page.getByText(/^Çevrimdışısın\. Gösterilenler/)).toBeVisible()
  await expect(section(page, 'Önerilen topluluklar')).toBeVisible()
  await controls.clearLog()
  await page.context().setOffline(false)
  await expect(page.getByText(/^Çevrimdışısın\. Gösterilenler/)).toBeHidden()
  await expect
    .poll(async () =>
      (await controls.log()).requests.some(({ path, user }) => path === homeRead.path && user === 'ada'),
    )
    .toBe(true)
})
