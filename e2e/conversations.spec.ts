import type { Page } from '@playwright/test'
import { expect, PHONE, test } from './platform'

// Wide enough for panels beside the conversation.
test.use({ viewport: { width: 1440, height: 900 } })

const feed = (page: Page) => page.getByRole('feed')
const conversations = (page: Page) => page.getByRole('main').getByRole('list', { name: 'Direkt mesajlar' })
const searchField = (page: Page) => page.getByRole('combobox', { name: 'Arama sorgusu' })

async function write(page: Page, text: string) {
  await page.getByRole('textbox', { name: /mesaj gönder/ }).fill(text)
  await page.keyboard.press('Enter')
}

async function openSearch(page: Page) {
  // Global dialogs load after the first page.
  await expect(page.locator('.qv-rail [aria-roledescription]').first()).toBeVisible()
  await page.keyboard.press('Control+f')
  await expect(searchField(page)).toBeFocused()
}

test('friends found a group, name it, talk in it, leave it, and miss nothing when they come back', async ({
  visit,
}) => {
  const page = await visit('deniz', '/messages?new=1')
  const picker = page.getByRole('dialog', { name: 'Yeni mesaj' })
  await picker.getByRole('checkbox', { name: /Ece/ }).click()
  await expect(picker.getByRole('button', { name: 'Sohbeti aç' })).toBeEnabled()
  await picker.getByRole('checkbox', { name: /Baran/ }).click()
  await picker.getByRole('button', { name: 'Grup oluştur' }).click()
  await expect(page.getByRole('heading', { name: 'Ece Yıldız, Baran Çelik', level: 2 })).toBeVisible()

  const friend = await visit('ece', '/messages')
  await conversations(friend)
    .getByRole('link', { name: /Deniz Aydın, Baran Çelik/ })
    .click()
  const name = friend.getByRole('textbox', { name: 'Grup adı' })
  await name.fill(' Kahve Molası ')
  await name.press('Enter')
  await expect(feed(page)).toContainText('Ece Yıldız grubun adını Kahve Molası olarak değiştirdi.')
  await write(page, 'Sütlü mü sade mi?')
  await expect(feed(friend)).toContainText('Sütlü mü sade mi?')

  await page.getByRole('listitem').filter({ hasText: 'Baran Çelik' }).last().click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Gruptan çıkar' }).click()
  await expect(feed(friend)).toContainText('Deniz Aydın, Baran Çelik kişisini gruptan çıkardı.')

  await friend
    .getByRole('complementary', { name: 'Grup üyeleri' })
    .getByRole('button', { name: 'Gruptan ayrıl' })
    .click()
  await friend.getByRole('dialog').getByRole('button', { name: 'Gruptan ayrıl' }).click()
  await expect(friend).toHaveURL(/\/messages$/)
  await expect(conversations(friend)).not.toContainText('Kahve Molası')
  await expect(feed(page)).toContainText('Ece Yıldız gruptan ayrıldı.')

  await write(page, 'Fincanlar masada')
  await page.getByRole('button', { name: 'Kişi ekle' }).last().click()
  await page.getByRole('dialog').getByRole('checkbox', { name: /Ece/ }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Ekle', exact: true }).click()
  await conversations(friend)
    .getByRole('link', { name: /Kahve Molası/ })
    .click()
  await expect(feed(friend)).toContainText('Fincanlar masada')
})

test('a conversation closed on one device stays closed on the other, until it is opened again', async ({
  visit,
  controls,
}) => {
  const { conversations: all } = await controls.world()
  const { id } = all.find(
    ({ members }) => members.length === 2 && members.includes('deniz') && members.includes('baran'),
  )!
  const computer = await visit('deniz', `/messages/${id}`)
  await expect(feed(computer)).toContainText('Kodunu inceledim')
  const phone = await visit('deniz', '/messages', PHONE)
  await controls.clearLog()
  await phone.getByRole('button', { name: 'Baran Çelik ile sohbeti kapat' }).tap()

  await expect(computer.getByRole('heading', { name: 'Sohbet bulunamadı' })).toBeVisible()
  await expect(conversations(phone)).not.toContainText('Baran Çelik')
  const { requests } = await controls.log()
  expect(requests.filter(({ method, path }) => method === 'POST' && path.endsWith('/users/@me/channels'))).toEqual([])

  await phone.goto(`/messages/${id}`)
  await expect(feed(phone)).toContainText('Kodunu inceledim')
  await expect(feed(computer)).toContainText('Kodunu inceledim')
})

test('a refused message locks the conversation, and friendship opens it', async ({ visit, controls }) => {
  const { users } = await controls.world()
  const page = await visit('deniz', '/messages')
  await openSearch(page)
  await page.keyboard.type('irem')
  await page.getByRole('tab', { name: 'Kişiler' }).click()
  await page
    .getByRole('tabpanel')
    .getByRole('button', { name: /İrem Uçar/ })
    .click()
  await page.getByRole('main').getByRole('button', { name: 'Mesaj', exact: true }).click()
  const refusal = await controls.refuse({ method: 'POST', path: '/channels/*/messages' }, 403, { code: 'FORBIDDEN' })
  await write(page, 'Merhaba!')
  const lock = page.getByText('Bu kişiye şu an mesaj gönderemiyorsun.')
  await expect(lock.last()).toBeVisible()
  await expect(feed(page)).toContainText('Merhaba!')
  await refusal.remove()

  await page.getByRole('main').getByRole('button', { name: 'İsteği kabul et' }).last().click()
  await expect(page.getByRole('textbox', { name: /mesaj gönder/ })).toBeVisible()
  await controls.event('RELATIONSHIP_REMOVE', { userId: users.irem }, 'deniz')
  await expect(lock.last()).toBeVisible()
})

test('the search completes filters, shows them as chips and leads to the message', async ({ visit }) => {
  const page = await visit('deniz', '/messages')
  await openSearch(page)
  const field = searchField(page)
  await page.getByRole('radio', { name: 'Her yer' }).click()
  await field.click()
  await page.keyboard.type('kimden:@zey')
  await expect(page.getByRole('option', { name: /Zeynep/ })).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(field).toHaveValue('from:@zeynep ')
  await page.keyboard.type('turnuva içerir:')
  await expect(page.getByRole('option')).toHaveCount(6)
  // The first press closes the suggestions only.
  await page.keyboard.press('Escape')
  await expect(page.getByRole('option')).toHaveCount(0)
  await expect(field).toBeFocused()

  const hits = page.getByRole('tabpanel').getByRole('button', { name: /Zeynep Öztürk, .* — mesaja atla/ })
  await expect(hits.locator('mark')).toHaveText(['turnuvası', 'turnuva'])
  await hits.last().click()
  await expect(page).toHaveURL(/\/messages\/\d+\/\d+$/)
  await expect(feed(page)).toContainText('Cumartesi turnuva, pazar film.')

  await openSearch(page)
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Filtreyi kaldır: Kimden: @zeynep' }).click()
  await expect(field).toHaveValue('turnuva içerir:')
  await expect(field).toBeFocused()
  await page.getByRole('button', { name: 'Filtre ekle' }).click()
  await page.getByRole('menuitem', { name: /^Sabitlenmiş/ }).click()
  await expect(field).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(field).toHaveValue('turnuva içerir: pinned:true ')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('on a phone one menu holds what the header has no room for', async ({ visit }) => {
  const page = await visit('deniz', '/messages', PHONE)
  await conversations(page)
    .getByRole('link', { name: /Hafta Sonu Planı/ })
    .tap()
  const more = page.getByRole('button', { name: 'Diğer işlemler' })
  await more.tap()
  await page.getByRole('button', { name: 'Sabitlenmiş mesajlar' }).tap()
  await expect(page.getByRole('dialog', { name: 'Sabitlenmiş mesajlar' })).toContainText('Sabitlenmiş mesaj yok')
  await page.keyboard.press('Escape')
  await more.tap()
  await page.getByRole('button', { name: 'Üye listesi' }).tap()
  const panel = page.getByRole('dialog', { name: 'Grup üyeleri' })
  await expect(panel).toContainText('Deniz Aydın (sen)')
  // Escape takes back the edit, and only the next one closes the panel.
  const name = panel.getByRole('textbox', { name: 'Grup adı' })
  await name.fill('Yanlış')
  await name.press('Escape')
  await expect(name).toHaveValue('Hafta Sonu Planı')
  await name.press('Escape')
  await expect(panel).toHaveCount(0)
})

test.describe('on a small laptop', () => {
  test.use({ viewport: { width: 1280, height: 720 } })

  test('the panel does not cover its own button, and a notice does not cover the failed message', async ({
    visit,
    controls,
  }) => {
    const page = await visit('deniz', '/messages')
    await conversations(page)
      .getByRole('link', { name: /Ece Yıldız/ })
      .click()
    const toggle = page.getByRole('button', { name: 'Profil paneli' })
    const panel = page.getByRole('complementary', { name: 'Ece Yıldız profili' })
    await toggle.click()
    await expect(panel).toBeVisible()
    await toggle.click()
    await expect(panel).toHaveCount(0)
    await toggle.click()
    await expect(panel).toBeVisible()
    await feed(page).click({ position: { x: 4, y: 4 } })
    await expect(panel).toHaveCount(0)

    const refusal = { code: 'MISSING_PERMISSIONS', message: 'Buraya yazamazsın.' }
    await controls.refuse({ method: 'POST', path: '/channels/*/messages', times: 1 }, 403, refusal)
    await write(page, 'Film saat dokuzda.')
    await expect(page.getByText('Buraya yazamazsın.')).toBeVisible()
    await page.getByRole('button', { name: 'Tekrar dene' }).click({ timeout: 3000 })
    await expect(page.getByText('Mesaj gönderilemedi.')).toHaveCount(0)
    await expect(feed(page)).toContainText('Film saat dokuzda.')
  })
  test('a notice does not cover the field in which an older message is edited', async ({ visit, controls }) => {
    const page = await visit('deniz', '/messages')
    await conversations(page)
      .getByRole('link', { name: /Ece Yıldız/ })
      .click()
    for (const text of ['Film saat dokuzda.', 'Mısır benden.', 'Koltukları ayırttım.']) {
      await write(page, text)
      await expect(feed(page)).toContainText(text)
    }
    await feed(page).getByText('Film saat dokuzda.').click({ button: 'right' })
    await page.getByRole('menuitem', { name: 'Düzenle' }).click()
    const editor = page.getByRole('textbox', { name: 'Mesajı düzenle' })
    await editor.fill('Film saat onda.')
    await controls.refuse({ method: 'PATCH', path: '/channels/*/messages/*' }, 403, { message: 'Bu mesaj kilitli.' })
    await editor.press('Enter')
    const notice = page.getByRole('alert').filter({ hasText: 'Bu mesaj kilitli.' })
    // The list may still move when the notice comes.
    await expect(async () => {
      const { y, height } = (await notice.boundingBox())!
      expect(y + height).toBeLessThan((await editor.boundingBox())!.y)
    }).toPass()
  })
})
