import { expect, test } from './platform'

test('two administrators shape a community at once, until one of them is none any more', async ({
  visit,
  controls,
}) => {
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

  // What is unsaved keeps the page. Once saved, it stands beside what the other one is still editing.
  await owner.keyboard.press('Escape')
  await expect(owner.getByText('Dikkat — kaydedilmemiş değişikliklerin var!')).toBeVisible()
  await owner.getByRole('button', { name: 'Kaydet' }).click()
  await expect(other.getByRole('complementary', { name: 'Önizleme' })).toContainText('Kutup Işığı')
  await other.getByRole('button', { name: 'Kaydet' }).click()
  await expect(other.getByText('Değişiklikler kaydedildi')).toBeVisible()
  await owner.getByRole('link', { name: 'Topluluk Profili' }).click()
  await expect(owner.getByRole('button', { name: 'Strateji etiketini kaldır' })).toBeVisible()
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
