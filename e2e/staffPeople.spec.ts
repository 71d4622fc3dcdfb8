/** The platform's staff at work on people and communities, and what it means for those whom it concerns. */
import type { Page } from '@playwright/test'
import { SAMPLE_CODE, SAMPLE_PASSWORD } from '../sandbox/src/index'
import { expect, test } from './platform'

const confirm = (page: Page) => page.getByTestId('staff-confirm').click()

/** Enters a reason in the open dialog, and the code that the first change needs. */
async function decide(page: Page, reason: string, { asksForCode = false } = {}) {
  // Takes whatever text field the dialog has, whatever its label. It needs exactly one, since
  // Playwright refuses to fill several matches.
  await page.getByRole('dialog').getByRole('textbox').fill(reason)
  await confirm(page)
  if (asksForCode) {
    await page.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
    await page.keyboard.press('Enter')
  }
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

test('a suspended person is signed out, reads why and until when, and comes back once it is lifted', async ({
  visit,
}) => {
  // Open before the suspension, so that being signed out has to reach a page on which she does
  // nothing.
  const ece = await visit('ece', '/friends')
  const nil = await visit('nil', '/staff/users')
  await nil.getByLabel('Ara', { exact: true }).fill('ece@kelva.test')
  await nil.getByTestId('staff-user-row').filter({ hasText: 'Ece Yıldız' }).click()
  await nil.getByRole('button', { name: 'E-postayı göster' }).click()
  // Even showing the address takes a reason and the code. That uses up the prompt, so the
  // suspension and its lifting below go without one.
  await decide(nil, 'Destek talebi 4711', { asksForCode: true })
  await expect(nil.getByTestId('staff-email')).toHaveText('ece@kelva.test')

  await nil.getByRole('button', { name: 'Askıya al' }).click()
  await nil.getByRole('radio', { name: '1 gün' }).click()
  await decide(nil, 'Davet bağlantılarıyla reklam')
  await expect(nil.getByText('Ece Yıldız askıya alındı')).toBeVisible()
  await expect(nil.getByText('— Davet bağlantılarıyla reklam')).toBeVisible()

  await ece.waitForURL('**/login**')
  // Used twice with the same credentials: refused while she is suspended, accepted afterwards. It
  // needs the login form to be on screen already.
  const logIn = async () => {
    await ece.getByLabel('E-posta veya kullanıcı adı').fill('ece')
    await ece.getByLabel('Şifre', { exact: true }).fill(SAMPLE_PASSWORD)
    await ece.keyboard.press('Enter')
  }
  await logIn()
  // One pattern covers both parts of the notice, the end date first and then the reason that was
  // entered above.
  await expect(ece.getByText(/tarihine kadar askıya alındı\..*Davet bağlantılarıyla reklam/)).toBeVisible()

  await nil.getByRole('button', { name: 'Askıyı kaldır' }).click()
  await decide(nil, 'İtirazı haklı')
  // The button's return shows that the lifting has gone through. Logging in before that could
  // still be refused.
  await expect(nil.getByRole('button', { name: 'Askıya al' })).toBeVisible()
  await logIn()
  await ece.waitForURL('**/friends')

  // What was shown of one person is gone on the next one's page, and also after going back.
  await nil.goBack()
  await nil.goForward()
  // Wait for the heading first: on a page still loading, the address would be absent anyway and
  // the next check would prove nothing.
  await expect(nil.getByRole('heading', { name: 'Ece Yıldız' })).toBeVisible()
  await expect(nil.getByTestId('staff-email')).toHaveCount(0)
})

test('a community closes for its members once a second person agrees', async ({ visit, controls }) => {
  // The id is read from the running world instead of being written here. An unknown name would
  // throw at once, as the exclamation mark only satisfies the type checker.
  const { id } = (await controls.world()).communities['Kuzey Işığı']!
  const address = `/staff/communities/${id}`
  const [nil, kerem, deniz] = [await visit('nil', address), await visit('kerem', address), await visit('deniz')]
  // A locator searches anew at each use, so this one serves for "still there" and for "gone".
  const inRail = deniz.locator('.qv-rail').getByRole('button', { name: 'Kuzey Işığı' })
  await nil.getByRole('button', { name: 'Askıya al' }).click()
  await decide(nil, 'Korsan yayın', { asksForCode: true })
  await expect(nil.getByText('İkinci bir yetkilinin onayını bekliyor.')).toBeVisible()
  // While the request waits, it cannot be made a second time, and members still see the community.
  await expect(nil.getByRole('button', { name: 'Askıya al' })).toHaveCount(0)
  await expect(inRail).toBeVisible()

  // His page was loaded before the request existed.
  await kerem.reload()
  await kerem.getByRole('button', { name: 'Onayla' }).click()
  // Kerem has made no change yet, so he is asked for a code of his own.
  await decide(kerem, 'Gördüm', { asksForCode: true })
  await expect(kerem.getByText(/Bu topluluk askıda.*Korsan yayın/)).toBeVisible()
  await expect(inRail).toHaveCount(0)
})

test('the showcase puts communities first on Discover, in its order', async ({ visit }) => {
  const nil = await visit('nil', '/staff/showcase')
  const picked = nil.getByTestId('showcase-picked').getByRole('listitem')
  await nil.getByTestId('showcase-search').fill('uzay')
  await nil.getByRole('button', { name: 'Ekle: Uzay Günlüğü' }).click()
  // The added community starts in third place. The first press must bring it to second, nth(1),
  // and the next to first, nth(0); checking in between keeps the presses from overtaking the page.
  for (const place of [2, 1]) {
    await nil.getByRole('button', { name: 'Yukarı taşı: Uzay Günlüğü' }).click()
    await expect(picked.nth(place - 1)).toContainText('Uzay Günlüğü')
  }
  await nil.getByRole('button', { name: 'Kaydet' }).click()
  // Saving the showcase asks for the code but for no reason.
  await nil.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
  await nil.keyboard.press('Enter')
  await expect(nil.getByText('Kaydedildi')).toBeVisible()

  const deniz = await visit('deniz', '/discover')
  const featured = deniz.getByRole('list', { name: 'Öne çıkanlar' }).getByRole('listitem')
  await expect(featured.first()).toContainText('Uzay Günlüğü')
})
