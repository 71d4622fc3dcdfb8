import type { Page } from '@playwright/test'
import type { TestClient } from '../sandbox/src/index'
import { expect, PHONE, test } from './platform'

async function channelPath(controls: TestClient, community: string, channel: string): Promise<string> {
  const { communities } = await controls.world()
  const { id, channels } = communities[community]!
  return `/c/${id}/${channels[channel]}`
}

const messageOf = (page: Page, text: string) => page.locator('.qv-msg').filter({ hasText: text })

async function chooseFor(page: Page, text: string, entry: string) {
  await messageOf(page, text).click({ button: 'right' })
  await page.getByRole('menuitem', { name: entry }).click()
}

test('a thread grows out of a message, is found by others and outlives a lost session', async ({ visit, controls }) => {
  const path = await channelPath(controls, 'Kuzey Işığı', 'oyun')
  const [deniz, ece] = [await visit('deniz', path), await visit('ece', path)]
  await chooseFor(deniz, 'gelen var mı?', 'Akış oluştur')
  const name = deniz.getByRole('textbox', { name: 'Akış adı' })
  await expect(name).toHaveValue('Bu akşam Gökyüzü Adaları oynuyoruz, gele')
  await name.fill('Kadro')
  await name.press('Enter')
  await expect(deniz).toHaveURL(/\/threads\/\d+$/)
  const thread = deniz.getByRole('complementary', { name: 'Akış: Kadro' })
  await expect(thread.getByRole('textbox')).toBeFocused()
  await deniz.keyboard.type('Ben varım')
  await deniz.keyboard.press('Enter')

  await expect(messageOf(ece, 'gelen var mı?')).toContainText('Kadro1 yanıt')
  await ece.getByRole('button', { name: 'Akışlar' }).click()
  await ece.getByRole('searchbox', { name: 'Akışlarda ara' }).fill('KADRO')
  await ece
    .getByRole('dialog')
    .getByRole('button', { name: /^Kadro Deniz Aydın: Ben varım/ })
    .click()
  await expect(ece.getByRole('complementary', { name: 'Akış: Kadro' })).toContainText('Ben varım')

  await controls.closeSockets({ forget: true })
  await expect(thread.getByRole('heading', { name: 'Kadro' }).first()).toBeVisible()
  await ece.getByRole('complementary').getByRole('textbox').fill('Ben de')
  await ece.getByRole('complementary').getByRole('textbox').press('Enter')
  await expect(thread).toContainText('Ben de')
})

test('a post keeps its file when its writer leaves before the answer, and trying again makes no second one', async ({
  visit,
  controls,
}) => {
  const path = await channelPath(controls, 'Kuzey Işığı', 'rehberler')
  const [ece, deniz] = [await visit('ece', path), await visit('deniz', path)]
  const posting = { method: 'POST', path: '/channels/*/threads' }
  await ece.getByRole('button', { name: 'Yeni gönderi' }).click()
  const dialog = ece.getByRole('dialog')
  const submit = dialog.getByRole('button', { name: 'Gönder', exact: true }).last()
  await submit.click()
  await expect(dialog.getByRole('alert')).toHaveText(['Bir başlık yaz.', 'Gönderinin bir metni ya da eki olmalı.'])
  await dialog.getByRole('textbox', { name: 'Başlık' }).fill('Kristal haritası')
  await dialog.locator('input[type=file]').setInputFiles({
    name: 'harita.txt',
    mimeType: 'text/plain',
    buffer: Buffer.from('kuzeyde'),
  })
  await expect(dialog.getByRole('listitem')).toContainText('harita.txt')
  await expect(dialog.getByRole('progressbar')).toHaveCount(0)

  const lost = await controls.cut(posting, 'answer')
  await submit.click()
  await expect(ece.getByText('Sunucuya ulaşılamıyor. Bağlantını kontrol et.')).toBeVisible()
  await lost.remove()
  const held = await controls.hold(posting)
  await submit.click()
  await held.holding()
  await ece.goBack()
  await held.remove()

  const post = deniz.getByRole('link', { name: 'Kristal haritası' })
  await expect(post).toHaveCount(1)
  await post.click()
  await expect(deniz.getByRole('main')).toContainText('harita.txt')
})

test('a saved message appears on the other device, where it gets a note and leads back to its place', async ({
  visit,
  controls,
}) => {
  const path = await channelPath(controls, 'Kuzey Işığı', 'oyun')
  const phone = await visit('deniz', '/inbox?tab=saved', PHONE)
  await expect(phone.getByText('Bir mesajın menüsünden “Kaydet”i seçtiğinde burada durur.')).toBeVisible()
  const page = await visit('deniz', path)
  await chooseFor(page, 'gelen var mı?', 'Kaydet')
  await expect(page.getByText('Mesaj kaydedildi.')).toBeVisible()

  await phone.getByRole('option', { name: /Emre Yılmaz/ }).tap()
  const preview = phone.getByRole('dialog', { name: 'Önizleme' })
  await preview.getByRole('button', { name: 'Not ekle' }).tap()
  await phone.keyboard.press('Escape')
  await preview.getByRole('button', { name: 'Not ekle' }).tap()
  await preview.getByRole('textbox', { name: 'Not' }).fill('Akşam bak')
  await phone.touchscreen.tap(195, 20)
  await phone.getByRole('option', { name: /Emre Yılmaz/ }).tap()
  await preview.getByRole('button', { name: 'Not ekle' }).tap()
  await expect(preview.getByRole('textbox', { name: 'Not' })).toHaveValue('Akşam bak')
  await phone.keyboard.press('Enter')
  await expect(preview).toContainText('Akşam bak')
  await preview.getByRole('button', { name: 'Mesaja git' }).tap()
  await expect(phone).toHaveURL(new RegExp(`${path}/\\d+$`))
  await expect(messageOf(phone, 'gelen var mı?')).toBeVisible()

  await messageOf(page, 'gelen var mı?').click({ button: 'right' })
  await page.getByRole('menuitemcheckbox', { name: 'Kaydedilenlerden çıkar' }).click()
  await expect(page.getByText('Kaydedilenlerden çıkarıldı.')).toBeVisible()
})

test('what was read in the inbox leaves it, and comes back when the server refuses', async ({ visit, controls }) => {
  const page = await visit('deniz', await channelPath(controls, 'Kuzey Işığı', 'genel'))
  await page.getByRole('button', { name: /^Bildirimler/ }).click()
  await page.getByRole('link', { name: 'Gelen kutusunu aç' }).click()
  await page.getByRole('tab', { name: 'Okunmamış' }).click()
  const rows = page.getByRole('option')
  await expect(rows).toHaveCount(2)
  await rows.first().click()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('ArrowDown')
  await expect(rows.last()).toBeFocused()

  const refusal = await controls.refuse({ method: 'POST', path: '/channels/*/messages/*/ack' }, 500)
  await page.getByRole('button', { name: 'Okundu olarak işaretle' }).click()
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(rows).toHaveCount(2)
  await refusal.remove()
  await page.getByRole('button', { name: 'Okundu olarak işaretle' }).click()
  await expect(rows).toHaveCount(1)
  await expect(rows.first()).toBeFocused()
  await page.keyboard.press('Control+i')
  await expect(page).toHaveURL(/\/inbox/)
})

test('an announcement that is published arrives where its channel is followed', async ({ visit, controls }) => {
  const page = await visit('deniz', await channelPath(controls, 'Kuzey Işığı', 'duyurular'))
  await page.getByRole('button', { name: 'Takip et' }).click()
  await page.getByRole('radio', { name: /^#oyun/ }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Takip et' }).click()
  await expect(page.getByText('#duyurular duyuruları artık #oyun kanalına gelecek.')).toBeVisible()
  await messageOf(page, 'Bahar Turnuvası').getByRole('button', { name: 'Yayınla' }).click()
  await expect(messageOf(page, 'Bahar Turnuvası')).toContainText('Yayınlandı')

  await page.getByRole('link', { name: /^oyun/ }).click()
  await messageOf(page, 'Bahar Turnuvası').getByRole('button', { name: 'Kuzey Işığı · #duyurular' }).click()
  await expect(page).toHaveURL(new RegExp(`${await channelPath(controls, 'Kuzey Işığı', 'duyurular')}/\\d+$`))
})
