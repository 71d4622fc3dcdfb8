/*
 * Covers the staff console with people of different standing. An announcement goes from its author
 * through a reason and a code to a second person who approves it, and only then is it expected on
 * a member's page that has been open since the start. The phone test shows what a limited role
 * sees, how the preview of letters behaves, and that people without access are stopped before
 * their pages ask the server for staff data. The last check reads the log of the whole test, so it
 * has to come after all visits.
 */
import type { Page } from '@playwright/test'
import { SAMPLE_CODE } from '../sandbox/src/index'
import { expect, PHONE, test } from './platform'

const WIDE = { viewport: { width: 1440, height: 900 } }

/**
 * Expects the question to be open already and answers it with the sandbox's code. Author and
 * approver both go through it, each on their own page.
 */
async function giveCode(page: Page) {
  const question = page.getByRole('dialog', { name: 'Kimliğini doğrula' })
  await question.getByRole('textbox', { name: 'Doğrulama kodu' }).fill(SAMPLE_CODE)
  await question.getByRole('button', { name: 'Doğrula' }).click()
}

test('an announcement needs a reason, a code and a second person before people get it', async ({ visit }) => {
  const member = await visit('deniz', '/notifications')
  const author = await visit('kerem', '/staff', WIDE)
  await author.getByRole('link', { name: 'Duyurular' }).click()
  await author.getByRole('combobox', { name: 'Kitle' }).selectOption('Herkes')
  const texts = { 'Başlık (Türkçe)': 'Bakım bitti', 'Başlık (İngilizce)': 'Maintenance is over' }
  for (const [name, text] of Object.entries(texts)) await author.getByRole('textbox', { name }).fill(text)
  await author.getByRole('textbox', { name: 'Metin (Türkçe)' }).fill('Her şey yerinde.')
  const send = author.getByRole('button', { name: 'Onaya gönder' })
  // Three of the four texts are filled in, and sending must wait for the last.
  await expect(send).toBeDisabled()
  await author.getByRole('textbox', { name: 'Metin (İngilizce)' }).fill('Everything is in its place.')
  await send.click()

  // Closing the question for the code keeps the reason, which can be sent again.
  const reason = author.getByRole('dialog', { name: 'Duyuruyu onaya gönder' })
  // Kept as a locator, which is looked up anew at each use, so it still serves after the other
  // dialog has come and gone.
  const confirm = reason.getByTestId('staff-confirm')
  await reason.getByRole('textbox', { name: 'Gerekçe' }).fill('Bakımın sonu')
  await confirm.click()
  const code = author.getByRole('dialog', { name: 'Kimliğini doğrula' })
  await expect(code.getByRole('textbox')).toBeFocused()
  await author.keyboard.press('Escape')
  await expect(code).toHaveCount(0)
  await expect(reason.getByRole('textbox', { name: 'Gerekçe' })).toHaveValue('Bakımın sonu')
  // Cancelling the code is a choice and not a failure, so no error may appear beside the reason.
  await expect(reason.getByRole('alert')).toHaveCount(0)
  await expect(confirm).toBeFocused()
  // Enter works only because the focus returned to the button, which the line above makes sure of.
  await author.keyboard.press('Enter')
  await giveCode(author)
  await expect(author.getByText('İstek onaya gönderildi')).toBeVisible()
  const row = author.getByRole('listitem').filter({ hasText: 'Bakım bitti' })
  await expect(row).toContainText('Onay bekliyor')

  const second = await visit('asli', '/staff/approvals', WIDE)
  // The same search is used twice: the request has to vanish from the open ones, and is found
  // again once the history is shown.
  const request = second.getByRole('article').filter({ hasText: 'Bakım bitti' })
  await request.getByRole('button', { name: 'Onayla' }).click()
  await second.getByRole('dialog', { name: 'İsteği onayla' }).getByTestId('staff-confirm').click()
  await giveCode(second)
  await expect(request).toHaveCount(0)
  await second.getByRole('radio', { name: 'Geçmiş' }).click()
  await expect(request).toContainText('Karar veren: Aslı Korkmaz')
  // Nothing has been loaded again on this page, so the announcement must have come to it by
  // itself.
  await expect(member.getByRole('article', { name: 'Bakım bitti' })).toBeVisible()
})

test('on a phone the drawer shows a role’s sections, and the console asks for two-step sign-in', async ({
  visit,
  controls,
}) => {
  const page = await visit('sude', '/staff/audit', PHONE)
  await expect(page.getByRole('heading', { name: 'Bu bölüm rolüne kapalı' })).toBeVisible()
  await page.getByRole('button', { name: 'Menüyü aç' }).click()
  const sections = page.getByRole('navigation', { name: 'Yönetim paneli bölümleri' })
  // A section that is closed to the role is not offered either, though its address was opened
  // directly.
  await expect(sections.getByRole('link', { name: 'Denetim kaydı' })).toHaveCount(0)
  await sections.getByRole('link', { name: 'E-posta şablonları' }).click()
  await expect(page).toHaveURL('/staff/emails')
  await page.getByRole('button', { name: 'Okunmamış mesaj özeti' }).click()
  const letter = page.frameLocator('iframe[title="E-posta önizlemesi: 3 okunmamış mesajın var"]')
  await letter.getByRole('link', { name: 'Mesajları oku' }).click()
  // Its links lead nowhere, neither in the letter's frame nor in a window of their own.
  await expect(letter.getByText('Ece, Mert ve 2 kişi daha')).toBeVisible()
  // The click on the letter's link would have added a second page here if it had opened a window.
  expect(page.context().pages()).toHaveLength(1)
  // A letter that is looked at again is no step on the way back.
  await page.getByRole('button', { name: 'Şifre sıfırlama' }).click()
  // The pattern accepts the title of a preview except the one that begins with "3 okunmamış", so
  // it waits for a different letter.
  await expect(page.getByTitle(/^E-posta önizlemesi: (?!3 okunmamış)/)).toBeVisible()
  await page.getByRole('button', { name: 'Okunmamış mesaj özeti' }).click()
  await expect(letter.getByText('Ece, Mert ve 2 kişi daha')).toBeVisible()
  // One step back has to pass over three looks at letters and reach the section opened first.
  await page.goBack()
  await expect(page).toHaveURL('/staff/audit')

  const newcomer = await visit('pelin', '/staff/emails', PHONE)
  await expect(newcomer.getByRole('heading', { name: 'İki adımlı doğrulama gerekli' })).toBeVisible()
  const member = await visit('deniz', '/staff/emails', PHONE)
  await expect(member.getByRole('heading', { name: 'Yönetim paneli' })).toHaveCount(0)
  const { requests } = await controls.log()
  const asked = requests.filter(({ path }) => path.startsWith('/staff')).map(({ user }) => user)
  // Repeated requests count once: sude, sude becomes sude. A single staff request by pelin or
  // deniz would add a name and fail.
  expect([...new Set(asked)]).toEqual(['sude'])
})
