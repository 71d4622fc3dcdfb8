import { readdirSync, readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { expect, signIn, test } from './desktopHost'
import { received, sitDown } from './mediaClient'
import { changeSettings } from './platform'

function everyFile(folder: string): string[] {
  return readdirSync(folder).flatMap((name) => {
    const path = join(folder, name)
    const facts = statSync(path)
    return facts.isDirectory() ? everyFile(path) : facts.isFile() ? [path] : []
  })
}

test('a sign-in survives a restart with its shortcuts, even without a network at first, and no file contains its tokens in the clear', async ({
  computer,
  controls,
  platform,
}) => {
  await changeSettings(platform.url, 'deniz', { keybinds: [{ action: 'toggleMute', keys: ['F9'], global: true }] })
  const first = await computer.start()
  const page = await first.page()
  await signIn(page)
  const token = await page.evaluate(() => window.kelvaDesktop?.auth.getRefreshToken())
  expect(token).toBeTruthy()
  // A server that cannot renew the session for a moment does not end it, here for good.
  const conversation = page.getByRole('link', { name: /Ece Yıldız/ }).first()
  await conversation.waitFor()
  const broken = await controls.refuse({ path: '/auth/refresh' }, 503)
  await controls.expire({ user: 'deniz' })
  await conversation.click()
  await expect.poll(async () => (await broken.counts()).hits).toBeGreaterThan(0)
  await broken.remove()
  await first.quit()

  const holders = everyFile(computer.folder).filter((file) => readFileSync(file).includes(token!))
  expect(holders).toEqual([])

  const second = await computer.start()
  await expect.poll(() => second.hands.pressShortcut('F9')).toBe(true)
  await second.quit()

  const outage = await controls.cut({})
  const third = await computer.start()
  const again = await third.page()
  await again.getByRole('heading', { name: 'KELVA’ya ulaşılamıyor' }).waitFor()
  await outage.remove()
  await again.getByRole('heading', { name: /Deniz Aydın/ }).waitFor()
})

test('somebody talks in a room from the host and is heard', async ({ computer, controls, platform, browser }) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kod Kahvesi']!
  const host = await computer.start()
  const page = await host.page()
  await signIn(page)
  await page.goto(`http://kelva.localhost/c/${id}/${channels.Mola}`)
  await page.getByRole('button', { name: 'Sese katıl' }).click()
  await page.getByRole('button', { name: 'Devam et' }).click()

  const listener = await sitDown(browser, platform.url, 'ece', channels.Mola!)
  await expect.poll(async () => (await received(listener)).energy).toBeGreaterThan(0)
  await listener.close()
})

test('the host’s page shows the pictures of the platform’s server, and saves them', async ({ computer, controls }) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kuzey Işığı']!
  const host = await computer.start()
  const page = await host.page()
  await signIn(page)
  await page.goto('http://kelva.localhost/market')
  const drawn = () =>
    page.locator('main img').evaluateAll((images: HTMLImageElement[]) => images.map((image) => image.naturalWidth > 0))
  await expect.poll(async () => [...new Set(await drawn())]).toEqual([true])

  await page.goto(`http://kelva.localhost/c/${id}/${channels['ekran-görüntüleri']}`)
  await page.getByRole('img', { name: 'gun-dogumu.png' }).click()
  const saving = page.waitForEvent('download')
  await page.getByRole('link', { name: 'İndir' }).click()
  expect((await saving).suggestedFilename()).toBe('gun-dogumu.png')
})
