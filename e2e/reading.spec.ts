import type { Page } from '@playwright/test'
import type { TestClient } from '../sandbox/src/index'
import { expect, PHONE, test, translateTexts, writerAs } from './platform'

/** The frame that begins a gateway session. */
const IDENTIFY = 2

interface Place {
  id: string
  path: string
}

async function placeOf(controls: TestClient, channel: string): Promise<Place> {
  const community = (await controls.world()).communities['Kuzey Işığı']!
  const id = community.channels[channel]!
  return { id, path: `/c/${community.id}/${id}` }
}

const feed = (page: Page) => page.locator('.qv-chatscroll')
const message = (page: Page, text: string) => page.locator('.qv-msg').filter({ hasText: text })
const channelLink = (page: Page, name: string) => page.locator('.csb').getByRole('link', { name })
const toPresent = (page: Page) => page.getByRole('button', { name: /Şimdiye atla/ })

/** The message in the middle of the window. */
const middle = (page: Page) =>
  feed(page).evaluate((scroller) => {
    const { top, height } = scroller.getBoundingClientRect()
    const rows = [...scroller.querySelectorAll<HTMLElement>('[data-msg-id]')]
    return rows.find((row) => row.getBoundingClientRect().bottom >= top + height / 2)?.dataset.msgId
  })

/** Scrolls in even steps and counts the frames in which the first whole row moved by another distance, or no row was there. */
const scrollEvenly = (page: Page, step: number, frames: number) =>
  feed(page).evaluate(
    async (scroller, [step, frames]) => {
      const tops = () =>
        new Map(
          [...scroller.querySelectorAll<HTMLElement>('[data-msg-id]')].map((row) => [
            row.dataset.msgId,
            row.getBoundingClientRect().top,
          ]),
        )
      // Resolves just before painting, after the list's own observer has corrected it, which is older and runs first.
      const painted = () =>
        new Promise<void>((resolve) => {
          const observer = new ResizeObserver(() => {
            observer.disconnect()
            resolve()
          })
          requestAnimationFrame(() => observer.observe(scroller))
        })
      const upperEdge = scroller.getBoundingClientRect().top
      const faults = { jumps: 0, empty: 0 }
      let before = tops()
      for (let frame = 0; frame < frames; frame++) {
        const from = scroller.scrollTop
        scroller.scrollBy(0, step)
        const moved = scroller.scrollTop - from
        await painted()
        const now = tops()
        const [id, top] = [...before].find(([id, top]) => now.has(id) && top - moved >= upperEdge) ?? []
        if (top !== undefined && Math.abs(top - moved - now.get(id)!) > 2) faults.jumps++
        if (now.size === 0) faults.empty++
        before = now
      }
      return faults
    },
    [step, frames] as const,
  )

/**
 * Lets the reader scroll back, or the message grow, while the feed slides to its next message. Returns a function that
 * waits until the feed is at rest and tells its distance from the end.
 */
async function whileItSlides(page: Page, what: 'turn back' | 'grow') {
  const slide = await feed(page).evaluateHandle((scroller, what) => {
    const from = scroller.scrollTop
    const rest = async () => {
      while (scroller.scrollTop <= from) await new Promise((resolve) => scroller.addEventListener('scroll', resolve))
      if (what === 'turn back') scroller.scrollBy(0, -500)
      else [...scroller.querySelectorAll<HTMLElement>('[data-msg-id]')].at(-1)!.style.paddingBottom = '300px'
      for (let last = Number.NaN, frames = 0; frames < 30; frames++) {
        await new Promise(requestAnimationFrame)
        if (scroller.scrollTop !== last) frames = 0
        last = scroller.scrollTop
      }
      return scroller.scrollHeight - scroller.scrollTop - scroller.clientHeight
    }
    return { rest: rest() }
  }, what)
  return () => slide.evaluate(({ rest }) => rest)
}

test('a long history passes without a jump or a gap, also while its pictures arrive', async ({ visit, controls }) => {
  const chat = await placeOf(controls, 'genel')
  const page = await visit('deniz', chat.path)
  await expect(message(page, 'Haritanın notları burada')).toBeInViewport()
  expect(await scrollEvenly(page, -90, 140)).toEqual({ jumps: 0, empty: 0 })
  await expect(page.getByRole('heading', { name: /genel kanalına hoş geldin/ })).toBeInViewport()
  expect(await scrollEvenly(page, 90, 60)).toEqual({ jumps: 0, empty: 0 })

  const picture = '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="250" />'
  await page.route('**/gifs/media/*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 100))
    await route.fulfill({ contentType: 'image/svg+xml', body: picture })
  })
  const say = await writerAs(controls, 'ece')
  for (let count = 1; count <= 40; count++) await say(chat.id, `${controls.url}/api/v1/gifs/media/a.b${count}.gif`)
  await say(chat.id, 'Bunlar son resimler')
  await feed(page).press('End')
  await expect(message(page, 'Bunlar son resimler')).toBeInViewport()
  // First waits until the end is at rest and its pictures are there.
  await scrollEvenly(page, 0, 30)
  expect(await scrollEvenly(page, -40, 100)).toEqual({ jumps: 0, empty: 0 })
  await feed(page).press('End')
  await expect(message(page, 'Bunlar son resimler')).toBeInViewport()
})

test('a channel opened by its address has everything in each tab, and its frame also while the gateway is silent', async ({
  visit,
  controls,
}) => {
  const chat = await placeOf(controls, 'genel')
  const first = await visit('deniz', chat.path)
  await expect(message(first, 'Saat kaçta başlasak?')).toBeVisible()
  const second = await first.context().newPage()
  await second.goto(chat.path)
  const write = await writerAs(controls, 'ece')
  await write(chat.id, 'Geldim')
  for (const page of [first, second]) await expect(message(page, 'Geldim')).toHaveCount(1)

  const third = await visit('baran', '/login')
  await third.routeWebSocket(/gateway/, () => {})
  await third.goto(chat.path)
  await expect(third.getByRole('main', { name: 'İçerik yükleniyor' })).toBeVisible()
})

test('a conversation opens where it was left, also with news since then, and with what one was writing', async ({
  visit,
  controls,
}) => {
  const chat = await placeOf(controls, 'genel')
  const say = await writerAs(controls, 'ece')
  const page = await visit('deniz', chat.path)
  await message(page, 'Haritanın notları burada').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Yanıtla' }).click()
  await page.keyboard.type('Gördüm')
  await scrollEvenly(page, -200, 30)
  await expect(toPresent(page)).toBeVisible()
  const left = await middle(page)

  await channelLink(page, 'oyun').click()
  await expect(message(page, 'bu akşam takımda mısınız?')).toBeVisible()
  await say(chat.id, 'Geldiğinde okursun')
  await channelLink(page, 'genel').click()
  await expect.poll(() => middle(page)).toBe(left)

  await toPresent(page).click()
  await expect(message(page, 'Geldiğinde okursun')).toBeInViewport()
  await page.getByRole('textbox', { name: /mesaj gönder/ }).press('Enter')
  const answer = page.locator('.qv-msg:not(.is-pending)').last()
  await expect(answer).toContainText(/Haritanın notları burada.*Gördüm/s)
  await page.keyboard.press('ArrowUp')
  await page.keyboard.type(', sağ ol')
  await channelLink(page, 'oyun').click()
  await expect(message(page, 'bu akşam takımda mısınız?')).toBeVisible()
  await channelLink(page, 'genel').click()
  await expect(answer.getByRole('textbox')).toHaveValue('Gördüm, sağ ol')

  // The newest message stays in view when the page is enlarged.
  await page.evaluate(() => document.documentElement.style.setProperty('--app-zoom', '1.5'))
  await expect(answer).toBeInViewport({ ratio: 1 })
  await expect(toPresent(page)).toBeHidden()
})

test('new messages are marked until they are read, and those marked unread stay so', async ({ visit, controls }) => {
  const game = await placeOf(controls, 'oyun')
  const say = await writerAs(controls, 'ece')
  const page = await visit('deniz', (await placeOf(controls, 'genel')).path)
  const divider = page.locator('.qv-newdiv')
  await expect(message(page, 'Haritanın notları burada')).toBeInViewport()
  // More than a page, so that the first one has yet to be loaded.
  for (let count = 1; count <= 130; count++) await say(game.id, `Haber ${count}.`)
  await expect(channelLink(page, 'oyun')).toHaveAccessibleName(/1 bahsedilme/)

  await channelLink(page, 'oyun').click()
  await expect(message(page, 'Haber 130.')).toBeInViewport()
  const toUnread = page.getByRole('button', { name: /Okunmamışlara git/ })
  // A reader who presses End while the page is loading stays at the end.
  const slow = await controls.hold({ user: 'deniz', method: 'GET', path: '/channels/*/messages*' })
  await toUnread.click()
  await slow.holding()
  await feed(page).press('End')
  await slow.remove()
  await expect(toUnread).toBeVisible()
  await expect(message(page, 'Haber 130.')).toBeInViewport()
  await toUnread.click()
  await expect(divider).toBeInViewport()
  await expect(message(page, 'Haber 1.')).toBeInViewport()
  await toPresent(page).click()
  await expect(message(page, 'Haber 130.')).toBeInViewport()
  await expect(channelLink(page, 'oyun')).not.toHaveAccessibleName(/bahsedilme/)

  await message(page, 'Haber 129.').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Okunmadı olarak işaretle' }).click()
  await channelLink(page, 'genel').click()
  await expect(channelLink(page, 'oyun')).toHaveAccessibleName(/okunmamış/)
  await page.reload()
  await channelLink(page, 'oyun').click()
  await expect(divider).toBeInViewport()
  const heightOf = async (text: string) => (await message(page, text).boundingBox())!.y
  const { y } = (await divider.boundingBox())!
  expect(await heightOf('Haber 128.')).toBeLessThan(y)
  expect(await heightOf('Haber 129.')).toBeGreaterThan(y)
})

test('people who come back to the window find the line before what they missed', async ({ visit, controls }) => {
  const { id, path } = await placeOf(controls, 'genel')
  const say = await writerAs(controls, 'ece')
  const page = await visit('deniz', path)
  const look = (isInFront: boolean) =>
    page.evaluate((isInFront) => {
      document.hasFocus = () => isInFront
      window.dispatchEvent(new Event(isInFront ? 'focus' : 'blur'))
    }, isInFront)
  await say(id, 'Akşam haberi.')
  await expect(message(page, 'Akşam haberi.')).toBeInViewport()
  await controls.until(async () => (await controls.log()).requests.some(({ path }) => path.endsWith('/ack')), 'reading')
  await look(false)
  // More messages than the list keeps while it is read at its end.
  for (let count = 1; count <= 520; count++) await say(id, `Gece ${count}.`)
  await expect(message(page, 'Gece 520.')).toBeInViewport()
  await look(true)
  await page.getByRole('button', { name: /520 yeni mesaj.*Okunmamışlara git/ }).click()
  await expect(page.locator('.qv-newdiv')).toBeInViewport()
  const { y } = (await page.locator('.qv-newdiv').boundingBox())!
  expect((await message(page, 'Akşam haberi.').boundingBox())!.y).toBeLessThan(y)
  expect((await message(page, 'Gece 1.').boundingBox())!.y).toBeGreaterThan(y)
})

test('a link to an old message shows it, and a lost connection leaves the reader there', async ({
  visit,
  controls,
}) => {
  const game = await placeOf(controls, 'oyun')
  const say = await writerAs(controls, 'ece')
  const { id } = await say(game.id, 'Buradan devam ederiz')
  for (let count = 1; count <= 70; count++) await say(game.id, `Sonraki ${count}. ${'uzun '.repeat((count * 7) % 60)}`)

  const page = await visit('deniz', `${game.path}/${id}`, PHONE)
  await expect(message(page, 'Buradan devam ederiz')).toBeInViewport()
  await expect(message(page, 'Buradan devam ederiz')).toHaveClass(/is-highlight/)
  await expect(message(page, 'Sonraki 70.')).toHaveCount(0)

  await controls.closeSockets({ user: 'deniz', forget: true })
  const sessions = async () => (await controls.log()).frames.filter(({ op }) => op === IDENTIFY).length
  await expect.poll(sessions).toBe(2)
  await expect(message(page, 'Buradan devam ederiz')).toBeInViewport()
  await feed(page).press('End')
  await expect(message(page, 'Sonraki 70.')).toBeInViewport()

  // After the start of a page, long messages become smaller when the font arrives. The end stays visible.
  const fresh = await visit('baran', game.path, PHONE)
  await expect(message(fresh, 'Sonraki 70.')).toBeInViewport()
  await fresh.evaluate(() => document.fonts.ready)
  const gap = () =>
    feed(fresh).evaluate((scroller) => scroller.scrollHeight - scroller.scrollTop - scroller.clientHeight)
  expect(await gap()).toBeLessThan(3)
})

test('a linked message among short ones stays where it was shown while the history around it comes', async ({
  visit,
  controls,
}) => {
  const chat = await placeOf(controls, 'genel')
  const write = await writerAs(controls, 'ece')
  const ids: string[] = []
  for (let line = 0; line < 120; line++) ids.push((await write(chat.id, `Satır ${line}`)).id)
  const page = await visit('deniz', `${chat.path}/${ids[40]}`)
  await expect(message(page, 'Satır 40')).toBeInViewport()
  const top = () => message(page, 'Satır 40').evaluate((row) => Math.round(row.getBoundingClientRect().top))
  const before = await top()
  for (const text of ['Satır 10', 'Satır 75']) await expect(message(page, text)).toHaveCount(1)
  expect(await top()).toBe(before)
  expect(await scrollEvenly(page, 60, 60)).toEqual({ jumps: 0, empty: 0 })
  await expect(message(page, 'Satır 119')).toBeInViewport()
})

test('what could not be loaded comes by itself once it can', async ({ visit, controls }) => {
  const page = await visit('deniz', (await placeOf(controls, 'oyun')).path)
  await expect(message(page, 'bu akşam takımda mısınız?')).toBeVisible()
  const history = { user: 'deniz', method: 'GET', path: '/channels/*/messages*' }
  const outage = await controls.refuse(history, 500)
  await channelLink(page, 'genel').click()
  await expect(page.getByText('Mesajlar yüklenemedi')).toBeVisible()
  await outage.remove()
  await controls.closeSockets({ user: 'deniz' })
  await expect(message(page, 'Haritanın notları burada')).toBeInViewport()

  const again = await controls.refuse(history, 500)
  await scrollEvenly(page, -400, 40)
  await expect.poll(async () => (await again.counts()).hits).toBeGreaterThan(0)
  const top = () => feed(page).evaluate((scroller) => scroller.scrollTop)
  expect(await top()).toBe(0)
  await again.remove()
  await expect.poll(top).toBeGreaterThan(500)
})

test('writing leads back to the end, and new messages move nobody further up', async ({ visit, controls }) => {
  const game = await placeOf(controls, 'oyun')
  const say = await writerAs(controls, 'ece')
  const { id } = await say(game.id, 'Buradan devam ederiz')
  for (let count = 1; count <= 120; count++) await say(game.id, `Sonraki ${count}.`)
  const page = await visit('deniz', `${game.path}/${id}`, { reducedMotion: 'no-preference' })
  await expect(message(page, 'Buradan devam ederiz')).toBeInViewport()
  await expect(message(page, 'Sonraki 120.')).toHaveCount(0)

  const box = page.getByRole('textbox', { name: /mesaj gönder/ })
  await box.fill('Döndüm')
  await box.press('Enter')
  await expect(message(page, 'Döndüm')).toBeInViewport()
  await scrollEvenly(page, -100, 20)
  const place = await middle(page)
  await say(game.id, 'Hoş geldin')
  await expect(page.getByRole('button', { name: /1 yeni mesaj/ })).toBeVisible()
  expect(await middle(page)).toBe(place)

  await toPresent(page).click()
  await expect(toPresent(page)).toBeHidden()
  const news = 'Uzun bir haber. '.repeat(60)
  const grown = await whileItSlides(page, 'grow')
  await say(game.id, news)
  expect(await grown()).toBeLessThan(3)
  const turnedBack = await whileItSlides(page, 'turn back')
  await say(game.id, news)
  expect(await turnedBack()).toBeGreaterThan(200)
})

test('a message changes for everybody who reads it, also where the browser translates it', async ({
  visit,
  controls,
}) => {
  const { id, path } = await placeOf(controls, 'genel')
  const say = await writerAs(controls, 'deniz')
  await say(id, 'İlk yazılışı')
  const writer = await visit('deniz', path, { reducedMotion: 'no-preference' })
  const reader = await visit('ece', path)
  await reader.evaluate(translateTexts)
  await expect(message(reader, 'İlk yazılışı')).toBeInViewport()
  // Somebody who has not written anything that is loaded here.
  const { selin } = (await controls.world()).users
  await controls.event('TYPING_START', { channelId: id, userId: selin }, 'ece')
  await expect(reader.getByText('Selin Arslan yazıyor…')).toBeVisible()

  await message(writer, 'İlk yazılışı').click({ button: 'right' })
  await writer.getByRole('menuitem', { name: 'Düzenle' }).click()
  const edit = writer.locator('.qv-msg').getByRole('textbox')
  // The list is still moving while the row grows.
  await expect(writer.locator('.qv-msg').getByRole('button', { name: 'kaydet' })).toBeInViewport({ ratio: 1 })
  await edit.fill('İkinci yazılışı')
  // The edited text is still there after scrolling away and back.
  await scrollEvenly(writer, -400, 30)
  await expect(edit).toHaveCount(0)
  await toPresent(writer).click()
  await expect(edit).toHaveValue('İkinci yazılışı')
  await edit.press('Enter')
  await expect(message(reader, 'İkinci yazılışı')).toContainText('düzenlendi')

  await message(reader, 'İkinci yazılışı').hover()
  await message(reader, 'İkinci yazılışı').getByRole('button', { name: '👍' }).click()
  await expect(message(writer, 'İkinci yazılışı').getByRole('button', { name: /👍.*1/ })).toBeVisible()

  await message(writer, 'İkinci yazılışı').click({ button: 'right' })
  await writer.getByRole('menuitem', { name: 'Mesajı sil' }).click()
  await writer.getByRole('dialog').getByRole('button', { name: 'Sil' }).click()
  await expect(message(writer, 'İkinci yazılışı')).toHaveCount(0)
  await expect(message(reader, 'İkinci yazılışı')).toHaveCount(0)
})

test('the keyboard gets from a message into its toolbar', async ({ visit, controls }) => {
  const page = await visit('deniz', (await placeOf(controls, 'genel')).path)
  const report = message(page, 'Haritanın notları burada')
  await report.getByRole('button', { name: 'Elif Doğan' }).focus()
  const toolbar = report.getByRole('toolbar')
  for (let stops = 0; stops < 3 && !(await toolbar.locator(':focus').count()); stops++) await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(report.getByRole('button', { name: /🔥.*1/ })).toBeVisible()
})
