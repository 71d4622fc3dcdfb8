/*
 * Plays out channel and membership scenes with several people signed in at once, where what one
 * person does must show on the pages of the others. Ids are read from the sandbox's world and
 * turned into paths, and small locator helpers find rows and members on whichever page they are
 * given. Failures are set up through `controls` before the action that should meet them, then
 * lifted where the test goes on to a successful retry. An absence is checked after something else
 * has shown that the page is loaded, because an empty page would pass it too.
 */
import type { Locator, Page } from '@playwright/test'
import type { TestClient } from '../sandbox/src/index'
import { expect, PHONE, test } from './platform'

/** With room for the member list beside the conversation. */
const WIDE = { viewport: { width: 1440, height: 900 } }

async function pathsOf(controls: TestClient, community = 'Kuzey Işığı') {
  const { communities } = await controls.world()
  const { id, channels } = communities[community]!
  // `to` takes a channel's name as the world lists it and puts its id in the path. A name that is
  // not listed would give a path ending in "undefined" instead of an error.
  return { home: `/c/${id}`, to: (channel: string) => `/c/${id}/${channels[channel]}` }
}

const sidebar = (page: Page) => page.locator('.shell-sidebar')
/**
 * The pattern is tied to the start of the link's name only, so text after the channel's name does
 * not matter. Two channels with the same beginning would both match, and a click would then fail.
 */
const row = (page: Page, name: string) => sidebar(page).getByRole('link', { name: new RegExp(`^${name}`) })
const member = (page: Page, name: string) => page.getByRole('complementary', { name: 'Üyeler' }).getByText(name)

/** The rows of a category from top to bottom. */
const rowsOf = (page: Page, category: string) =>
  sidebar(page).getByRole('group', { name: category }).getByRole('link').locator('.qv-truncate').allTextContents()

/** Rests before letting go, as a hand does; otherwise the drop would hit whatever slides under the pointer. */
async function drag(page: Page, from: Locator, to: Locator) {
  // Both places are measured before the press, because rows may shift once the drag is under way.
  // An element that is not visible has no box, and the drag then fails here.
  const [start, end] = [(await from.boundingBox())!, (await to.boundingBox())!]
  await page.mouse.move(start.x + 40, start.y + start.height / 2)
  await page.mouse.down()
  // A short move with the button down comes first: for a row at x 0, from 40 to 48, still at the
  // row's middle height.
  await page.mouse.move(start.x + 48, start.y + start.height / 2)
  // In one move: on a busy machine, steps would count as rests on the rows in between.
  await page.mouse.move(end.x + 40, end.y + end.height / 2)
  await page.waitForTimeout(300)
  // Two more small moves, to 41 and 42 pixels from the target's left edge, so that pointer events
  // also arrive after the rest and before the button is let go.
  await page.mouse.move(end.x + 42, end.y + end.height / 2, { steps: 2 })
  await page.mouse.up()
}

test('a private channel is seen by those who were let in, until it is deleted while they are there', async ({
  visit,
  controls,
}) => {
  const { to } = await pathsOf(controls)
  const [deniz, zeynep, elif] = [
    await visit('deniz', to('oyun')),
    await visit('zeynep', to('oyun')),
    await visit('elif', to('oyun')),
  ]
  // Elif's list has to be there first; otherwise the later check that the private channel is
  // missing would pass on a page still loading.
  await expect(row(elif, 'genel')).toBeVisible()
  await sidebar(deniz).locator('.qv-cat', { hasText: 'Sohbet' }).getByRole('button').last().click()
  const dialog = deniz.getByRole('dialog', { name: 'Kanal oluştur' })
  await dialog.getByRole('switch', { name: 'Özel kanal' }).click()
  await dialog.getByRole('textbox', { name: 'Üye ekle' }).fill('zey')
  await dialog.getByRole('button', { name: /@zeynep/ }).click()
  // The typed name is turned into a channel name: "Gizli İşler" becomes "gizli-işler", in small
  // letters and with a hyphen for the space.
  await dialog.getByRole('textbox', { name: 'Kanal adı' }).fill('Gizli İşler')
  await deniz.keyboard.press('Enter')
  await expect(deniz.getByRole('main', { name: 'gizli-işler' })).toBeVisible()
  await row(zeynep, 'gizli-işler').click()
  await expect(zeynep.getByRole('main', { name: 'gizli-işler' })).toBeVisible()
  await expect(row(elif, 'gizli-işler')).toHaveCount(0)

  // The event of the deletion arrives before the answer.
  const held = await controls.hold({ method: 'DELETE', path: '/channels/*' })
  await row(deniz, 'gizli-işler').click({ button: 'right' })
  await deniz.getByRole('menuitem', { name: 'Kanalı sil' }).click()
  await deniz.getByRole('dialog').getByRole('button', { name: 'Kanalı sil' }).click()
  // From here the server's answer is held back, so the row can only vanish and Zeynep can only be
  // moved because of the event. Releasing it earlier would no longer prove that.
  await held.holding()
  await expect(row(deniz, 'gizli-işler')).toHaveCount(0)
  await expect(zeynep).toHaveURL(to('kurallar'))
  await held.release()
  await expect(deniz.getByText('#gizli-işler silindi')).toBeVisible()
  // The answer comes when the channel is already gone from the page. It must still close the
  // dialog and report the deletion once Deniz has been led away.
  await expect(deniz.getByRole('dialog')).toHaveCount(0)
  await expect(deniz).toHaveURL(to('kurallar'))
})

test('channels are sorted by hand for everybody, and go back when the server refuses', async ({ visit, controls }) => {
  const { to } = await pathsOf(controls)
  // Tall enough for every channel: near its edges the list scrolls under what is dragged.
  const deniz = await visit('deniz', to('genel'), { viewport: { width: 1280, height: 1100 } })
  const ece = await visit('ece', to('genel'))
  await expect(row(ece, 'oyun')).toBeVisible()
  // The code for dragging loads once the page has settled.
  await expect(sidebar(deniz).locator('.csb-sortable')).toBeVisible()
  await drag(deniz, row(deniz, 'yavaş-sohbet'), row(deniz, 'oyun'))
  // A row dropped on one below or above takes its place: "yavaş-sohbet" lands before "oyun". Ece's
  // list has four rows, while Deniz also sees "yönetim", which is why the last check of this test
  // adds it.
  const sorted = ['genel', 'yavaş-sohbet', 'oyun', 'ekran-görüntüleri']
  await expect.poll(() => rowsOf(ece, 'Sohbet')).toEqual(sorted)

  const heading = (name: string) => sidebar(deniz).getByRole('button', { name, exact: true })
  await heading('Forum').click()
  // Dropped on a heading instead of a row, the channel goes to the end of that category, after
  // "rehberler".
  await drag(deniz, row(deniz, 'duyurular'), heading('Forum'))
  await expect.poll(() => rowsOf(ece, 'Forum')).toEqual(['rehberler', 'duyurular'])

  await controls.refuse({ method: 'PATCH', path: '/communities/*/channels' }, 500)
  await drag(deniz, row(deniz, 'oyun'), row(deniz, 'kurallar'))
  await expect(deniz.getByText('Kanal sıralaması kaydedilemedi')).toBeVisible()
  // "oyun" was dropped on a row of another category. The refusal brings back the order of the last
  // successful save, with "yavaş-sohbet" still before "oyun", not the order the test began with.
  await expect.poll(() => rowsOf(deniz, 'Sohbet')).toEqual([...sorted, 'yönetim'])
})

test('a new member writes once the rules are accepted', async ({ visit, controls }) => {
  const { to } = await pathsOf(controls, 'Piksel Atölyesi')
  const page = await visit('ece', '/discover?q=piksel')
  await page.getByRole('button', { name: 'Katıl' }).click()
  // The address ends with the community's id, so joining leads to its home and not into a channel.
  await expect(page).toHaveURL(/\/c\/\d+$/)
  const dialog = page.getByRole('dialog', { name: 'Piksel Atölyesi kuralları' })
  await expect(dialog.getByRole('button', { name: 'Kabul et ve devam et' })).toBeDisabled()
  await dialog.getByText('Kuralları okudum ve kabul ediyorum.').click()
  await dialog.getByRole('button', { name: 'Kabul et ve devam et' }).click()
  await expect(sidebar(page).getByText('Sohbete katılmak için kuralları kabul et.')).toHaveCount(0)
  await page.goto(to('genel'))
  await page.getByRole('main', { name: 'genel' }).getByRole('textbox').last().fill('Merhaba')
  await page.keyboard.press('Enter')
  await expect(page.locator('.qv-msg').filter({ hasText: 'Merhaba' })).toBeVisible()
})

test('a removed member is led out of the community, and a refused removal is reported', async ({ visit, controls }) => {
  const { to } = await pathsOf(controls)
  // Deniz needs the wide window because `member` looks in the member list. Elif stays in a channel
  // to show what happens to a page that is open during the removal.
  const [deniz, elif] = [await visit('deniz', to('oyun'), WIDE), await visit('elif', to('oyun'))]
  await expect(row(elif, 'genel')).toBeVisible()
  const fault = await controls.refuse({ method: 'DELETE', path: '/communities/*/members/*' }, 403, {
    code: 'HIERARCHY',
  })
  await member(deniz, 'Elif Doğan').click({ button: 'right' })
  await deniz.getByRole('menuitem', { name: 'At', exact: true }).click()
  const dialog = deniz.getByRole('dialog', { name: 'Elif Doğan atılsın mı?' })
  await dialog.getByRole('button', { name: 'At', exact: true }).click()
  // The code in the refusal decides the explanation shown. The dialog stays open with it, so the
  // same button can be pressed again after the fault is removed.
  await expect(dialog.getByRole('alert')).toContainText('Rol sıralaması')
  await fault.remove()
  await dialog.getByRole('button', { name: 'At', exact: true }).click()
  await expect(member(deniz, 'Elif Doğan')).toHaveCount(0)
  await expect(elif).toHaveURL('/home')
  await expect(elif.getByText('Kuzey Işığı topluluğundan çıkarıldın.')).toBeVisible()
})

test('a home page is arranged in place, and nothing unsaved is lost', async ({ visit, controls }) => {
  const { home } = await pathsOf(controls)
  const [deniz, ece] = [await visit('deniz', home), await visit('ece', home)]
  await expect(ece.getByText('Önce kurallara göz at')).toBeVisible()
  await deniz.getByRole('button', { name: 'Ana sayfayı düzenle' }).click()
  await deniz.getByRole('textbox', { name: 'Hoş geldin metni' }).fill('Buyurun, **çay** hazır.')
  // With unsaved text, a click on a channel must not leave the page. The same click at the end,
  // after the save, does open the channel.
  await row(deniz, 'genel').click()
  await expect(deniz).toHaveURL(home)

  const fault = await controls.refuse({ method: 'PUT', path: '/communities/*/home' }, 500)
  await deniz.getByRole('button', { name: 'Kaydet' }).click()
  await expect(deniz.getByText(/Sunucuda bir sorun/)).toBeVisible()
  await fault.remove()
  await deniz.getByRole('button', { name: 'Kaydet' }).click()
  await expect(deniz.getByText('Buyurun, çay hazır.')).toBeVisible()
  await expect(ece.getByText('Buyurun, çay hazır.')).toBeVisible()
  await row(deniz, 'genel').click()
  await expect(deniz.getByRole('main', { name: 'genel' })).toBeVisible()
})

test('on a phone the community is one page with tabs', async ({ visit, controls }) => {
  const { home, to } = await pathsOf(controls)
  const page = await visit('ece', home, PHONE)
  await page.getByRole('tab', { name: 'Üyeler' }).tap()
  await expect(member(page, 'Baran Çelik')).toBeVisible()
  await page.getByRole('tab', { name: 'Kanallar' }).tap()
  // `row` cannot be used here: it searches the sidebar, while on the phone the links are in the
  // tab's panel.
  await page.getByRole('tabpanel').getByRole('link', { name: /^oyun/ }).tap()
  await expect(page).toHaveURL(to('oyun'))
  await expect(page.getByRole('main', { name: 'oyun' })).toBeVisible()
})

test('an age-restricted channel asks adults once, and stays closed to everybody else', async ({ visit, controls }) => {
  const { to } = await pathsOf(controls)
  for (const name of ['oyun', 'Lobi']) {
    // Turns a channel's path into that of its settings: "/c/1/2" becomes
    // "/c/1/channels/2/settings". Both a text and a voice channel are restricted, so one
    // confirmation can be tried on the two kinds.
    const deniz = await visit('deniz', `${to(name).replace(/\/(\d+)$/, '/channels/$1')}/settings`)
    await deniz.getByRole('switch', { name: 'Yaş sınırlı kanal' }).click()
    await deniz.getByRole('button', { name: 'Kaydet' }).click()
    await expect(deniz.getByText('Kanal ayarları kaydedildi.')).toBeVisible()
  }
  const box = (page: Page) => page.getByRole('textbox', { name: /mesaj gönder/ })

  const ece = await visit('ece')
  for (const list of ['/inbox', '/saved']) {
    await ece.goto(list)
    await expect(ece.getByText('Yaş sınırlı bir kanalda. Okumak için kanalı aç.').first()).toBeVisible()
  }
  await ece.goto(to('genel'))
  await row(ece, 'Lobi').click()
  await expect(ece).toHaveURL(to('Lobi'))
  // The second tab shares Ece's session and is opened before she confirms. It shows the question
  // for another channel, and must later open without a press of its own.
  const otherTab = await ece.context().newPage()
  await otherTab.goto(to('oyun'))
  await expect(otherTab.getByText('Bu kanal yaş sınırlı')).toBeVisible()
  const confirm = ece.getByRole('button', { name: '18 yaşından büyüğüm' })
  await expect(confirm).toBeFocused()
  // The focus lands on the button, so its description has to carry the heading and the explanation
  // for people who hear the page.
  await expect(confirm).toHaveAccessibleDescription(/^Bu kanal yaş sınırlı İçindekiler yalnızca yetişkinler için/)
  await confirm.click()
  await expect(ece.getByRole('button', { name: 'Sese katıl' })).toBeVisible()
  await expect(box(otherTab)).toBeVisible()

  const ada = await visit('ada', to('oyun'), PHONE)
  await expect(ada.getByText('henüz 18 yaşında değilsin')).toBeVisible()
  const elif = await visit('elif', to('oyun'))
  // Putting the question off must leave a way to add the date of birth later. Saving an adult's
  // date is not enough to get in: the confirmation still follows, and then the focus moves to the
  // message box.
  await elif.getByRole('button', { name: 'Daha sonra' }).click()
  await elif.getByRole('button', { name: 'Doğum tarihini ekle' }).click()
  await elif.getByLabel('Ay', { exact: true }).selectOption('1')
  await elif.getByLabel('Yıl').selectOption('1990')
  await elif.getByRole('button', { name: 'Kaydet' }).click()
  await elif.getByRole('button', { name: '18 yaşından büyüğüm' }).click()
  await expect(box(elif)).toBeFocused()
})
