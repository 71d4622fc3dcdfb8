import type { Page } from '@playwright/test'
import { expect, PHONE, test, translateTexts } from './platform'

// The sky behind these screens is never still, which costs a browser without a graphics card most of its time.
test.use({ contextOptions: { reducedMotion: 'reduce' } })

async function signIn(page: Page, login: string, password = 'kelva1234', address = '/login') {
  await page.goto(address)
  await page.getByLabel('E-posta veya kullanıcı adı').fill(login)
  await page.getByLabel('Şifre', { exact: true }).fill(password)
  await page.getByRole('button', { name: 'Giriş yap' }).click()
}

const home = /\/home$/

test('a newcomer registers, takes the first steps and confirms the e-mail address, which an invitation asks for', async ({
  page,
  controls,
  platform,
}) => {
  await page.goto('/login')
  await page.getByRole('link', { name: 'Hesap oluştur' }).click()
  // The sign-in page is still shown until then, and has an e-mail field too.
  await expect(page.getByRole('heading', { name: 'Hesabını oluştur' })).toBeVisible()
  await page.getByLabel('E-posta').fill('yeni@ornek.test')
  await page.getByLabel('Görünen ad').fill('Yağmur Işık')
  await expect(page.getByLabel('Kullanıcı adı')).toHaveValue('yagmur.isik')
  await page.getByLabel('Şifre').fill('uzun bir şifre')
  await page.getByLabel('Ay', { exact: true }).selectOption('Haziran')
  await page.getByLabel('Yıl', { exact: true }).selectOption('1999')
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: 'Hesap oluştur' }).click()

  await expect(page.getByRole('heading', { name: /hoş geldin, Yağmur Işık/ })).toBeVisible()
  await page.getByRole('button', { name: 'Başlayalım' }).click()
  const next = page.getByRole('button', { name: 'Devam et' })
  await page.getByLabel('Hakkında').fill('Gece koşuları ve iyi kahve.')
  await expect(page.getByRole('article')).toContainText('Gece koşuları ve iyi kahve.')
  await next.click()
  await page.getByRole('button', { name: 'Müzik' }).click()
  await next.click()
  await page.getByLabel('Kullanıcı adı', { exact: true }).fill('@DENİZ')
  await page.keyboard.press('Enter')
  await expect(page.getByText('@deniz kullanıcısına arkadaşlık isteği gönderildi.')).toBeVisible()
  await next.click()
  const card = page.getByRole('listitem').filter({ hasText: 'Gitar Atölyesi' })
  await card.getByRole('button', { name: 'Katıl' }).click()
  await expect(card.getByRole('button', { name: 'Katıldın' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Arkadaşlarını bul' })).toBeVisible()
  await page.getByRole('button', { name: 'Şimdilik atla' }).click()
  await expect(page).toHaveURL(home)
  await expect(page.getByRole('button', { name: /^Gitar Atölyesi/ }).first()).toBeVisible()

  const { id } = (await controls.world()).communities['Kuzey Işığı']!
  platform.platform.world.communities.get(id)!.verificationLevel = 1
  await page.goto('/invite/turnuva24')
  await page.getByRole('button', { name: 'Topluluğa katıl' }).click()
  await expect(page.getByRole('alert')).toContainText(/bağlantıyı aç, sonra buraya dönüp/)
  await page.getByRole('button', { name: 'Bağlantıyı tekrar gönder' }).click()
  await expect(page.getByText('Yeni doğrulama bağlantısı gönderildi.')).toBeVisible()

  const mailbox = await page.context().newPage()
  const referrers: (string | undefined)[] = []
  mailbox.on('request', (request) => referrers.push(request.headers().referer))
  await mailbox.goto((await controls.mails()).at(-1)!.link)
  await mailbox.getByRole('button', { name: 'E-posta adresimi doğrula' }).click()
  await expect(mailbox.getByText('E-posta adresin doğrulandı.')).toBeVisible()
  // A web server may write them into its log, and the link in the mail has a token.
  expect(referrers.join()).not.toContain('token')
  await mailbox.getByRole('link', { name: 'Devam et' }).click()
  await expect(mailbox).toHaveURL(home)
  // What a browser tells a page to which somebody comes back.
  await page.evaluate(() => dispatchEvent(new Event('focus')))
  await expect(page).toHaveURL(`/c/${id}`)
  // The question about the rules may stand above it by now.
  const earlier = page.locator('.chome-card', { hasText: 'Haritanın notları burada' })
  await expect(earlier).toBeVisible()
  await expect(earlier).not.toContainText('Hepsini okudun')
})

test('a wrong password and a wrong code are refused, the right ones lead to the requested page, translated or not', async ({
  page,
}) => {
  await page.addInitScript(translateTexts)
  await signIn(page, 'mert', 'yanlış', `/login?next=${encodeURIComponent('/onboarding/voice')}`)
  await expect(page.getByRole('alert')).toHaveText('E-posta, kullanıcı adı veya şifre hatalı.')
  await page.getByLabel('Şifre', { exact: true }).fill('kelva1234')
  await page.keyboard.press('Enter')
  const code = page.getByLabel('Doğrulama kodu')
  await code.fill('999 999')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alert')).toContainText('Kod hatalı')
  await code.fill('123456')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/onboarding\/voice$/)
})

test('a new device continues by itself once somebody approves it with the mailed link', async ({
  page,
  browser,
  controls,
}) => {
  await signIn(page, 'selin')
  await expect(page.getByText('Onay bekleniyor…')).toBeVisible()
  const mailbox = await browser.newPage({ reducedMotion: 'reduce' })
  await mailbox.goto((await controls.mails())[0]!.link)
  const approve = mailbox.getByRole('button', { name: 'Girişi onayla' })
  await expect(mailbox.getByText('Yalnızca bu sensen onayla.')).toBeVisible()
  // Programs that check mails open their links as well.
  expect((await controls.log()).requests.filter(({ path }) => path.includes('/auth/verify-device'))).toEqual([])
  await approve.click()
  await expect(mailbox.getByText(/Giriş onaylandı/)).toBeVisible()
  await expect(page).toHaveURL(home)
  await mailbox.getByRole('button', { name: 'Bu tarayıcıda giriş yap' }).click()
  await expect(mailbox.getByText(/cihazında tamamlandı/)).toBeVisible()
  await mailbox.close()
})

test('a desktop signs in by a code that a phone reads and approves', async ({ page, browser, baseURL }) => {
  await page.goto('/qr')
  const link = await page.getByRole('img', { name: /\/qr\?id=/ }).getAttribute('alt')
  const context = await browser.newContext({ ...PHONE, baseURL, reducedMotion: 'reduce' })
  const phone = await context.newPage()
  await phone.goto(link!)
  await expect(phone).toHaveURL(/\/login/)
  await phone.getByLabel('E-posta veya kullanıcı adı').fill('deniz')
  await phone.getByLabel('Şifre', { exact: true }).fill('kelva1234')
  await phone.getByRole('button', { name: 'Giriş yap' }).click()
  // Somebody who was sent the link, instead of scanning the code, must be warned of what it does.
  await expect(phone.getByText(/^Bu bağlantıyı sana gönderen kişi, onaylarsan hesabına girer/)).toBeVisible()
  await phone.getByRole('button', { name: 'Girişi onayla' }).click()
  await expect(phone.getByText(/^Onaylandı/)).toBeVisible()
  await expect(page).toHaveURL(home)
  await context.close()
})

test('a forgotten password is replaced, and every device has to sign in again', async ({ page, visit, controls }) => {
  const elsewhere = await visit('ece')
  await page.goto('/forgot')
  await page.getByLabel('E-posta').fill('ece@kelva.test')
  await page.keyboard.press('Enter')
  await expect(page.getByText(/sıfırlama bağlantısı gönderdik/)).toBeVisible()
  await page.goto((await controls.mails())[0]!.link)
  await page.getByLabel('Yeni şifre', { exact: true }).fill('bambaşka bir şifre')
  await page.getByLabel('Yeni şifre (tekrar)').fill('bambaşka bir şifre')
  await page.getByRole('button', { name: 'Şifreyi güncelle' }).click()
  await expect(page.getByText(/Şifren güncellendi/)).toBeVisible()
  await expect(elsewhere).toHaveURL(/\/login/)
  await signIn(page, 'ece', 'bambaşka bir şifre')
  await expect(page).toHaveURL(home)
})

test('a session that runs out leads back to the page it ended on', async ({ visit, controls }) => {
  const { communities } = await controls.world()
  const place = `/c/${communities['Kuzey Işığı']!.id}`
  const page = await visit('deniz', place)
  await expect(page.getByRole('heading', { name: 'Kuzey Işığı' }).first()).toBeVisible()
  await controls.expire({ user: 'deniz', forGood: true })
  await expect(page.getByText(/Oturumunun süresi doldu/)).toBeVisible()
  await page.getByLabel('E-posta veya kullanıcı adı').fill('deniz')
  await page.getByLabel('Şifre', { exact: true }).fill('kelva1234')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(new RegExp(`${place}`))
})

test('somebody too young sees when the account ends, and nothing else', async ({ visit }) => {
  const page = await visit('elif', '/home', PHONE)
  await expect(page.getByRole('dialog', { name: 'Doğum tarihini ekle' })).toBeVisible()
  await page.getByLabel('Ay', { exact: true }).selectOption('Ocak')
  await page.getByLabel('Yıl', { exact: true }).selectOption(String(new Date().getFullYear() - 12))
  await page.getByRole('button', { name: 'Kaydet' }).click()
  await expect(page.getByRole('heading', { name: 'KELVA 15 yaş ve üzeri içindir' })).toBeVisible()
  await page.getByRole('button', { name: 'Veri talebi oluştur' }).click()
  await expect(page.getByText('Sırada')).toBeVisible()
  await page.getByRole('button', { name: 'Çıkış yap' }).click()
  await expect(page.getByRole('heading', { name: 'Tekrar hoş geldin' })).toBeVisible()
})

test('the first screen has its background before any script or style has loaded', async ({ page }) => {
  await page.route(/\/assets\/.*\.(js|css)$/, () => {}) // never answered
  await page.goto('/login', { waitUntil: 'commit' })
  const paints = () => page.evaluate(() => performance.getEntriesByName('first-contentful-paint').length)
  await expect.poll(paints).toBe(1)
})
