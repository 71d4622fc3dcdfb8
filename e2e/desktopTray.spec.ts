/*
 * Plays one person's use of notifications and the tray while the main window is closed, in a
 * single run of the host. Messages are written as other members through the platform's controls,
 * and the simulated runtime's hands report and operate what the system would show. The steps build
 * on each other: the answered notification has to be gone before the next count, and the last tray
 * choice ends the run.
 */
import { expect, signIn, test } from './desktopHost'
import { writerAs } from './platform'

test('a notification takes an answer and leads back to the window by a click, and the tray ends the program', async ({
  computer,
  controls,
}) => {
  // Notifications take answers on macOS only.
  const host = await computer.start([], {}, { platform: 'darwin' })
  const { hands } = host
  const page = await host.page()
  await signIn(page)
  await expect(page).toHaveTitle(/^\(/)
  await hands.closeWindow('kelva')

  const { conversations } = await controls.world()
  // Exactly two members are required, so that a group in which both take part is not picked.
  const talkWith = (name: string) =>
    conversations.find(({ members }) => members.length === 2 && members.includes('deniz') && members.includes(name))!.id
  const ask = async (name: string, text: string) => (await writerAs(controls, name))(talkWith(name), text)

  await ask('baran', 'Akşam gelir misin?')
  const question = { title: 'Baran Çelik', body: 'Akşam gelir misin?', hasReply: true }
  await expect.poll(() => hands.notifications()).toEqual([question])
  await hands.replyTo('Baran Çelik', 'Geliyorum!')
  // A request without a body makes JSON.stringify return undefined, hence the optional call.
  const isSent = async () =>
    (await controls.log()).requests.some(({ body }) => JSON.stringify(body)?.includes('Geliyorum!'))
  await expect.poll(isSent).toBe(true)

  await ask('ece', 'Bir bakar mısın?')
  // One again after two messages, so the answered notification is no longer in the list.
  await expect.poll(() => hands.notifications()).toHaveLength(1)
  await hands.clickNotification('Ece Yıldız')
  await expect(page.getByText('Bir bakar mısın?').last()).toBeVisible()
  await expect(page).toHaveURL(new RegExp(`/${talkWith('ece')}`))
  expect(await hands.windows()).toMatchObject([{ visible: true, focused: true }])

  await hands.chooseInTray('Durum: Çevrimiçi', 'Rahatsız Etmeyin')
  await expect.poll(async () => (await hands.trayMenu()).map(({ label }) => label)).toContain('Durum: Rahatsız Etmeyin')
  await hands.chooseInTray('Bildirimleri sessize al', 'Ben açana kadar')
  // The menu is searched as one text, which finds the label at whatever depth it stands.
  await expect.poll(async () => JSON.stringify(await hands.trayMenu())).toContain('Sessiz · sen açana kadar')
  await hands.chooseInTray('Çıkış')
  // Nothing else asks the program to end here, so this settles only if the tray's choice did it.
  await host.ended
})
