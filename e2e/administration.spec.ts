import { SAMPLE_PASSWORD } from '../sandbox/src/index'
import { expect, test } from './platform'

test('two administrators change a community at once, until one of them loses the role', async ({ visit, controls }) => {
  const { communities, users } = await controls.world()
  const { id, channels } = communities['Kuzey Işığı']!
  const wide = { viewport: { width: 1440, height: 900 } }
  const owner = await visit('deniz', `/c/${id}/${channels.genel}`, wide)
  await owner.getByRole('button', { name: 'Kuzey Işığı' }).click({ button: 'right' })
  await owner.getByRole('menuitem', { name: 'Topluluk ayarları' }).click()
  await owner.getByRole('textbox', { name: 'Topluluk adı' }).fill('Kutup Işığı')

  const other = await visit('baran', `/c/${id}/settings/profile`, wide)
  const newTag = other.getByRole('textbox', { name: 'Etiket ekle' })
  await newTag.fill('Strateji')
  await newTag.press('Enter')

  // Unsaved changes keep the page open. Once saved, they appear beside what the other one is still editing.
  await owner.keyboard.press('Escape')
  await expect(owner.getByText('Dikkat — kaydedilmemiş değişikliklerin var!')).toBeVisible()
  await owner.getByRole('button', { name: 'Kaydet' }).click()
  await expect(other.getByRole('complementary', { name: 'Önizleme' })).toContainText('Kutup Işığı')
  await other.getByRole('button', { name: 'Kaydet' }).click()
  await expect(other.getByText('Değişiklikler kaydedildi')).toBeVisible()
  await owner.getByRole('link', { name: 'Topluluk Profili' }).click()
  await expect(owner.getByRole('button', { name: 'Strateji etiketini kaldır' })).toBeVisible()

  // The settings close to where they were opened, even after a visit to a channel's settings.
  await owner.getByRole('link', { name: 'İzinler' }).click()
  await owner.getByRole('combobox', { name: 'Kapsam' }).selectOption('#genel · Metin')
  await owner.getByRole('link', { name: 'Kanal izinlerini düzenle' }).click()
  await owner.getByRole('group', { name: '#genel ayarları' }).waitFor()
  await owner.keyboard.press('Escape')
  await expect(owner).toHaveURL(`/c/${id}/settings/permissions`)
  await owner.getByRole('combobox', { name: 'Kapsam' }).waitFor()
  await owner.keyboard.press('Escape')
  await expect(owner).toHaveURL(`/c/${id}/${channels.genel}`)

  await newTag.fill('Turnuva')
  await newTag.press('Enter')
  await owner.locator(`.qv-member[data-user-id="${users.baran}"]`).click({ button: 'right' })
  await owner.getByRole('menuitem', { name: 'Roller' }).click()
  await owner.getByRole('menuitemcheckbox', { name: 'Yönetici' }).click()
  await expect(other).toHaveURL(`/c/${id}`)
  await other.getByRole('button', { name: 'Kutup Işığı' }).first().click({ button: 'right' })
  await expect(other.getByRole('menuitem', { name: 'Gizlilik ayarları' })).toBeVisible()
  await expect(other.getByRole('menuitem', { name: 'Topluluk ayarları' })).toHaveCount(0)
})

test('an emoji that one administrator adds or deletes and another renames is so for everybody at once', async ({
  visit,
  controls,
}) => {
  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  const owner = await visit('deniz', `/c/${id}/settings/emojis`)
  const other = await visit('baran', `/c/${id}/settings/emojis`)
  const member = await visit('ece', `/c/${id}/${channels.genel}`)
  const gif = Buffer.from('R0lGODlhAQABAIAAAP///wAAACH5BAEAAAAALAAAAAABAAEAAAICRAEAOw==', 'base64')
  await other.getByRole('button', { name: ':kutup: emojisinin adını değiştir' }).waitFor()
  await owner.getByLabel('Emoji dosyaları').setInputFiles([
    // The file's content decides what it is, not its name.
    { name: 'Işık Dansı.png', mimeType: 'image/png', buffer: gif },
    { name: 'ışık dansı.gif', mimeType: 'image/gif', buffer: gif },
  ])
  const moving = other.getByRole('table', { name: 'Hareketli emojiler' })
  await expect(moving.getByText(':isik_dansi:')).toBeVisible()
  await moving.getByRole('button', { name: ':isik_dansi_2: emojisinin adını değiştir' }).click()
  await other.getByRole('textbox', { name: 'Emoji adı' }).fill('KUZEY_DANSI')
  await other.keyboard.press('Enter')
  await expect(owner.getByText(':kuzey_dansi:')).toBeVisible()
  await owner.getByRole('button', { name: ':isik_dansi: emojisini sil' }).click()
  await owner.getByRole('button', { name: 'Emojiyi sil', exact: true }).click()
  await expect(moving.getByText(':isik_dansi:')).toBeHidden()

  await member.getByRole('textbox', { name: 'genel' }).pressSequentially(':kuzey_d')
  await expect(member.getByRole('option', { name: ':kuzey_dansi:' })).toBeVisible()
  await other.keyboard.press('Escape')
  await expect(other).toHaveURL(`/c/${id}`)
})

test('an administrator acts on many members at once, by keyboard, and another one sees it in their list', async ({
  visit,
  controls,
}) => {
  const { communities } = await controls.world()
  const address = `/c/${communities['Kuzey Işığı']!.id}/settings/members`
  const owner = await visit('deniz', address)
  const other = await visit('baran', address)
  const row = (page: typeof owner, name: string) => page.getByRole('row').filter({ hasText: name })
  await expect(row(other, '@elif').getByRole('img', { name: 'Çevrimiçi' })).toBeVisible()
  for (const name of ['@zeynep', '@emre']) await row(owner, name).getByRole('checkbox').press('Space')

  const answers = await controls.hold({ method: 'PATCH', user: 'deniz' })
  await owner.getByRole('button', { name: 'Rol ver' }).press('Enter')
  await owner.getByRole('menuitem', { name: 'Moderatör' }).press('Enter')
  await answers.holding()
  await expect(owner.getByText(/^İşleniyor… \d \/ 2$/)).toBeVisible()
  await answers.remove()
  await expect(owner.getByText(/^Moderatör rolü \d üyeye atandı$/)).toBeVisible()
  for (const name of ['@zeynep', '@emre']) await expect(row(other, name)).toContainText('Moderatör')

  await owner.getByRole('button', { name: 'At', exact: true }).press('Enter')
  await owner.getByRole('dialog').getByRole('button', { name: '2 üyeyi at' }).press('Enter')
  await expect(owner.getByText('2 üye atıldı')).toBeVisible()
  await expect(owner.getByRole('region', { name: 'Toplu işlemler' })).toHaveCount(0)
  for (const page of [owner, other]) await expect(row(page, '@zeynep')).toHaveCount(0)
})

test('the owner transfers the community; the new one sees it in the log and deletes it for everybody', async ({
  visit,
  controls,
}) => {
  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  const owner = await visit('deniz', `/c/${id}/settings/advanced`)
  const heir = await visit('baran', `/c/${id}/settings/audit-log`)
  const member = await visit('ece', `/c/${id}/${channels.genel}`)
  const deletion = heir.getByRole('link', { name: 'Topluluğu sil' })
  await heir.getByRole('search').waitFor()
  await expect(deletion).toHaveCount(0)

  await owner.getByRole('button', { name: 'Sahipliği devret' }).click()
  await owner.getByRole('searchbox', { name: 'Üye ara' }).fill('baran')
  await owner.getByRole('radio', { name: 'Baran Çelik' }).click()
  await owner.getByLabel('Şifren').fill(SAMPLE_PASSWORD)
  await owner.keyboard.press('Enter')
  await expect(owner.getByText('Sahiplik Baran Çelik kişisine devredildi')).toBeVisible()

  const entry = heir.getByRole('listitem').filter({ hasText: 'Deniz Aydın topluluk ayarlarını güncelledi' })
  await entry.getByRole('button', { name: '1 değişiklik' }).click()
  await expect(entry.getByRole('definition')).toHaveText('Deniz AydınBaran Çelik')

  await deletion.click()
  await heir.getByRole('textbox', { name: 'Onaylamak için topluluk adını yaz' }).fill('Kuzey Işığı')
  await heir.keyboard.press('Enter')
  // Notices disappear after a while, so all pages are checked at the same time.
  const pages = [owner, heir, member]
  await Promise.all(pages.map((page) => expect(page.getByText('Kuzey Işığı silindi')).toHaveCount(1)))
  for (const page of pages) await expect(page).toHaveURL('/home')
})

test('a channel is closed to all but one member while another administrator renames it', async ({
  visit,
  controls,
}) => {
  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  const room = `/c/${id}/${channels.oyun}`
  const owner = await visit('deniz', room)
  const other = await visit('baran', `/c/${id}/settings/channels`)
  const [guest, stranger] = [await visit('ece', room), await visit('can', room)]
  await guest.getByRole('textbox', { name: 'oyun' }).waitFor()

  await owner.getByRole('link', { name: 'oyun' }).click({ button: 'right' })
  await owner.getByRole('menuitem', { name: 'Kanalı düzenle' }).click()
  await owner.getByRole('link', { name: 'İzinler' }).click()
  const seeing = owner.getByRole('radiogroup', { name: 'Kanalları görüntüle' })
  await seeing.getByRole('radio', { name: 'Reddet' }).click()
  await owner.getByRole('button', { name: 'Üye ekle' }).click()
  await owner.getByRole('textbox', { name: 'Üye ara' }).fill('ece')
  await owner.getByRole('button', { name: '@ece' }).click()
  await expect(seeing.getByRole('radio', { name: 'İzin ver' })).toBeChecked()

  await other.getByRole('link', { name: 'oyun ayarlarını aç' }).click()
  await other.getByRole('textbox', { name: 'Kanal adı' }).fill('Oyun Gecesi')
  await other.getByRole('button', { name: 'Kaydet' }).click()
  await expect(owner.getByRole('group', { name: '#oyun-gecesi ayarları' })).toBeVisible()

  // Unsaved changes keep the page open.
  await owner.keyboard.press('Escape')
  await owner.getByRole('button', { name: 'Kaydet' }).click()
  await expect(owner.getByText('Kanal izinleri kaydedildi.')).toBeVisible()
  await expect(stranger.getByText('Bu kanal artık görüntülenemiyor.')).toBeVisible()
  await expect(guest.getByRole('textbox', { name: 'oyun-gecesi' })).toBeVisible()
  await owner.keyboard.press('Escape')
  await expect(owner).toHaveURL(room)
  await other.keyboard.press('Escape')
  await expect(other.getByRole('link', { name: 'oyun-gecesi ayarlarını aç' })).toContainText('oyun-gecesi')
})

test('a service writes through a webhook that one administrator makes, until another one deletes it', async ({
  visit,
  controls,
}) => {
  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  const owner = await visit('deniz', `/c/${id}/settings/webhooks`)
  const other = await visit('baran', `/c/${id}/settings/webhooks`)
  const member = await visit('ece', `/c/${id}/${channels.genel}`)
  await owner.getByRole('button', { name: 'Yeni webhook' }).click()
  await owner.getByRole('textbox', { name: 'Ad' }).fill('Sürüm Habercisi')
  await owner.getByRole('combobox', { name: 'Kanal' }).selectOption('#genel')
  // A double click must not close the address again, which is shown only this once.
  await owner.getByRole('button', { name: 'Oluştur' }).dblclick()
  await owner.keyboard.press('Escape')
  const address = await owner.getByRole('textbox', { name: "Webhook URL'si" }).inputValue()
  const write = async (content: string) =>
    (await fetch(address, { method: 'POST', body: JSON.stringify({ content }) })).status
  expect(await write('Yeni sürüm yayında!')).toBe(204)
  const message = member.getByRole('article').filter({ hasText: 'Yeni sürüm yayında!' })
  await expect(message).toContainText('Sürüm Habercisi')
  await owner.getByRole('button', { name: 'Tamam' }).click()

  await other.getByRole('button', { name: "Sürüm Habercisi webhook'unu sil" }).click()
  await other.getByRole('button', { name: "Webhook'u sil" }).click()
  await expect(owner.getByText('Sunucu Bekçisi')).toBeVisible()
  await expect(owner.getByText('Sürüm Habercisi')).toHaveCount(0)
  expect(await write('Kimse var mı?')).toBe(404)
})
