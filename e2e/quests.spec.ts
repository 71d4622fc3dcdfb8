import { expect, test } from './platform'

const VISIT_MS = 31_000

test('a quest pays once, though its answer is lost, and a sponsor’s page has to be looked at first', async ({
  visit,
  controls,
}) => {
  await controls.setBalance('deniz', 100)
  const page = await visit('deniz', '/market?tab=quests')
  const quest = (title: string) => page.getByRole('listitem').filter({ hasText: title })

  await controls.cut({ method: 'POST', path: '/quests/*/claim', times: 1 }, 'answer')
  const event = quest('Bir etkinliğe uğra')
  await event.getByRole('button', { name: 'Talep et' }).click()
  await expect(event.getByRole('button', { name: 'Tamamlandı' })).toBeDisabled()
  await expect(page.getByRole('button', { name: /160 ZEL/ })).toBeVisible()

  const sponsored = quest('Kahvenin yolculuğu')
  await page.context().route('https://example.com/**', (route) => route.fulfill({ body: 'Kahve' }))
  const opened = page.waitForEvent('popup')
  await sponsored.getByRole('link', { name: 'Sponsor sayfasını aç' }).click()
  await (await opened).close()
  await sponsored.getByRole('button', { name: 'Geri döndüm' }).click()
  await expect(page.getByText('Sponsor sayfasında en az 30 saniye kal')).toBeVisible()
  await controls.setClock(new Date(Date.now() + VISIT_MS))
  await sponsored.getByRole('button', { name: 'Geri döndüm' }).click()
  await sponsored.getByRole('button', { name: 'Talep et' }).click()
  await expect(page.getByRole('button', { name: /185 ZEL/ })).toBeVisible()
})
