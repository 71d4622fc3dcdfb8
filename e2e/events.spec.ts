/*
 * Takes events through their life with two people looking at them at once, mostly without
 * reloading a page, so that what one does must reach the other by itself. The first test creates
 * an event, compares its time in two time zones and moves the platform's clock over its beginning
 * and end. The second lets two people edit the same event and then deletes it while one of them is
 * offline. Both find the details and the cards by their accessible names.
 */
import { DAY_MS } from '@kelva/contract/durations'
import type { Page } from '@playwright/test'
import { changeSettings, expect, test } from './platform'

const details = (page: Page) => page.getByRole('complementary', { name: 'Etkinlik ayrıntısı' })
const cardOf = (page: Page, name: string) => page.getByRole('article', { name })

test('an event shows the right time in every time zone, and begins and ends for everybody by itself', async ({
  visit,
  controls,
}) => {
  const { communities } = await controls.world()
  const north = communities['Kuzey Işığı']!
  // Ece's time zone differs from her computer's, and from Deniz's.
  await changeSettings(controls.url, 'ece', { timezone: 'Asia/Kolkata' })
  const guest = await visit('ece', '/events', { timezoneId: 'America/New_York' })
  await expect(cardOf(guest, 'Film Gecesi')).toBeVisible()

  const host = await visit('deniz', `/c/${north.id}/events`, { viewport: { width: 1440, height: 900 } })
  await host.getByRole('button', { name: 'Etkinlik oluştur' }).click()
  const form = host.getByRole('dialog', { name: 'Etkinlik oluştur' })
  await form.getByRole('radio', { name: /^Sahne/ }).click()
  await expect(form.getByLabel('Kanal')).toHaveText('Turnuva Sahnesi')
  await form.getByRole('button', { name: 'Devam et' }).click()
  // Sent without a name at first, to see that the form objects and stays open.
  await form.getByRole('button', { name: 'Etkinliği oluştur' }).click()
  await expect(form.getByText('Etkinliğe bir ad ver.')).toBeVisible()
  await form.getByLabel('Etkinlik adı').fill('Gece Söyleşisi')
  // Three days ahead keeps the start in the future at whatever hour the test runs.
  const day = new Date(Date.now() + 3 * DAY_MS).toISOString().slice(0, 10)
  // 20:00 in Istanbul (GMT+3) is 17:00 UTC, which is 22:30 for Ece in GMT+5:30. Both forms are
  // expected below.
  await form.getByLabel('Başlangıç (Europe/Istanbul)').fill(`${day}T20:00`)
  await form.getByRole('button', { name: 'Etkinliği oluştur' }).click()
  await expect(host).toHaveURL(/\/events\/\d+$/)
  await expect(details(host)).toContainText('20:00 (GMT+3)')

  const invitation = cardOf(guest, 'Gece Söyleşisi')
  await expect(invitation).toContainText('22:30')
  await invitation.getByRole('button', { name: 'İlgilen' }).click()
  // Deniz's page has been open since the event was created, so the second person has to appear in
  // it live.
  await expect(details(host)).toContainText('2 kişi ilgileniyor')
  await invitation.click()
  await expect(details(guest)).toContainText('22:30 (GMT+5:30)')

  // One second after the start, with the offset written out so that the test machine's own time
  // zone does not matter.
  await controls.setClock(new Date(`${day}T20:00:01+03:00`))
  for (const page of [host, guest]) {
    await expect(details(page).getByText('CANLI')).toBeVisible()
    await expect(details(page).getByRole('button', { name: 'Katıl' })).toBeVisible()
  }
  // Half a day after that moment, which is 08:00:01 of the next morning in Istanbul.
  await controls.setClock(new Date(Date.parse(`${day}T20:00:01+03:00`) + DAY_MS / 2))
  for (const page of [host, guest]) await expect(details(page).getByText('Tamamlandı')).toBeVisible()
  await host.getByRole('tab', { name: 'Geçmiş' }).click()
  await expect(cardOf(host, 'Gece Söyleşisi')).toBeVisible()
})

test('an open form takes over what others change, and changes missed while offline show afterwards', async ({
  visit,
  controls,
}) => {
  const { communities } = await controls.world()
  const { id, events } = communities['Kuzey Işığı']!
  const address = `/c/${id}/events/${events['Bahar Turnuvası']}`
  const [first, second] = await Promise.all([visit('deniz', address), visit('baran', address)])
  const edit = async (page: Page) => {
    await details(page).getByRole('button', { name: 'Düzenle' }).click()
    return page.getByRole('dialog', { name: 'Etkinliği düzenle' })
  }
  const form = await edit(first)
  // Left unsaved: Deniz has now changed the description but not the name, and the two fields are
  // treated differently below.
  await form.getByLabel('Açıklama').fill('Finaller canlı yayında.')
  const other = await edit(second)
  await other.getByLabel('Etkinlik adı').fill('Bahar Kupası')
  await other.getByLabel('Açıklama').fill('Finaller cumartesi.')
  await other.getByRole('button', { name: 'Değişiklikleri kaydet' }).click()
  // An untouched field takes the new value from Baran. The description was edited on both sides,
  // so it keeps Deniz's text and gets a notice.
  await expect(form.getByLabel('Etkinlik adı')).toHaveValue('Bahar Kupası')
  await expect(form.getByText('Kaydedersen seninki geçerli olur.')).toBeInViewport()
  await form.getByRole('button', { name: 'Değişiklikleri kaydet' }).click()
  // The result has Baran's name and Deniz's description: saving did not bring back the old name.
  for (const page of [first, second]) {
    await expect(details(page).getByRole('heading', { name: 'Bahar Kupası' })).toBeVisible()
    await expect(details(page)).toContainText('Finaller canlı yayında.')
  }

  // Baran is away while Deniz deletes the event.
  await second.context().setOffline(true)
  await controls.closeSockets({ user: 'baran', forget: true })
  await details(first).getByRole('button', { name: 'Etkinliği sil' }).click()
  // The button that confirms has the same name as the one that asks, so it is looked for within
  // the dialog.
  await first.getByRole('dialog').getByRole('button', { name: 'Etkinliği sil' }).click()
  await expect(first).toHaveURL(`/c/${id}/events`)
  // Waits for another event's card first, because a list that has not loaded yet would also show
  // no deleted event.
  await expect(cardOf(first, 'Akşam Lobisi')).toBeVisible()
  await expect(cardOf(first, 'Bahar Kupası')).toHaveCount(0)
  await second.context().setOffline(false)
  // The page was not reloaded, so it has caught up with the deletion after the connection came
  // back.
  await expect(details(second).getByText('Etkinlik bulunamadı')).toBeVisible()
  await expect(cardOf(second, 'Bahar Kupası')).toHaveCount(0)
})
