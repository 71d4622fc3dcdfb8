/*
 * Edits one role of a community from two browser pages at once, deniz's and baran's. First deniz
 * creates and saves the role; then both pages change a different permission before either has
 * saved, and each save has to reach the other page without undoing the choice made there. Finally
 * baran carries the role upwards by keyboard, and deniz's list has to show the resulting order.
 */
import { expect, pickUp, test } from './platform'

test('two administrators edit a role at once, and cannot raise it above their own', async ({ visit, controls }) => {
  const { id } = (await controls.world()).communities['Kuzey Işığı']!
  const address = `/c/${id}/settings/roles`
  const owner = await visit('deniz', address)
  await owner.getByRole('button', { name: 'Rol oluştur' }).click()
  await expect(owner.getByRole('heading', { name: 'Rolü düzenle — yeni rol' })).toBeVisible()
  const save = owner.getByRole('button', { name: 'Kaydet' })
  await owner.getByRole('textbox', { name: 'Rol adı' }).fill('Usta')
  await owner.getByRole('textbox', { name: 'Renk kodu' }).fill('abc')
  await save.click()

  // Each sets a permission before the other's has arrived.
  const other = await visit('baran', address)
  // The name includes the role's saved name, so the click can succeed only once deniz's first save
  // counts here too.
  await other.getByRole('button', { name: 'Usta 0 üye', exact: true }).click()
  for (const page of [owner, other]) await page.getByRole('tab', { name: 'İzinler' }).click()
  await owner.getByRole('switch', { name: 'Sinema salonu aç' }).click()
  await other.getByRole('switch', { name: 'Panoları yönet' }).click()
  await save.click()
  // This page holds an unsaved change of its own, which the arriving one must join and not
  // replace.
  await expect(other.getByRole('switch', { name: 'Sinema salonu aç' })).toBeChecked()
  await other.getByRole('button', { name: 'Kaydet' }).click()
  await expect(owner.getByRole('switch', { name: 'Panoları yönet' })).toBeChecked()
  await expect(owner.getByRole('switch', { name: 'Sinema salonu aç' })).toBeChecked()

  const names = ['Yönetici', 'Usta', 'Moderatör', 'Oyuncu']
  await other.getByRole('button', { name: 'Usta rolünü taşı' }).focus()
  await pickUp(other)
  for (const place of [4, 3, 2, 1]) {
    // The first round only picks the role up, which does not move it yet.
    if (place < 4) await other.keyboard.press('ArrowUp')
    await expect(other.getByText(`Usta rolü 4 rol içinde ${place}. sıraya taşındı.`)).toBeAttached()
  }
  await other.keyboard.press('Space')
  const list = owner.getByRole('list', { name: 'Roller, en yüksekten en düşüğe' })
  // The role was last announced in place 1, yet it ends up second, with Yönetici still above it.
  // An array also fixes the number of items, so a fifth role would fail here.
  await expect(list.getByRole('listitem')).toHaveText(names.map((name) => new RegExp(name)))

  await owner.getByRole('button', { name: 'Bu rol olarak görüntüle' }).click()
  await expect(owner.getByText('Usta rolü olarak görüntülüyorsun')).toBeVisible()
})
