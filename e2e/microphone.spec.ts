/*
 * Follows one microphone through joining, muting, push-to-talk and signing out, judged by the
 * sound that reaches a second person. The speaker uses the application, while the listener is a
 * bare media client. `hears` compares the energy before and after a pause, because the total never
 * falls and would still look like sound after a mute.
 */
import { hears, sitDown } from './mediaClient'
import { changeSettings, expect, test } from './platform'

test('others hear a microphone exactly while its owner wants it', async ({ browser, platform, controls, visit }) => {
  // Every silence has to last a while before it counts.
  test.slow()
  const { communities } = await controls.world()
  const { id, channels } = Object.values(communities).find(({ channels }) => channels.Mola)!
  const listener = await sitDown(browser, platform.url, 'ece', channels.Mola!)
  const speaker = await visit('deniz', `/c/${id}/${channels.Mola}`)
  await speaker.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  await speaker.getByRole('button', { name: 'Sese katıl' }).click()
  const isHeard = (expected: boolean) => expect.poll(() => hears(listener)).toBe(expected)
  await isHeard(true)

  const mute = speaker.getByRole('button', { name: 'Mikrofonu kapat' }).first()
  await mute.click()
  await isHeard(false)
  // The same locator finds the button again, so its name has to stay the same while muted.
  await mute.click()
  await isHeard(true)

  // Changed through the API while the page is open, which has to follow without a reload.
  await changeSettings(platform.url, 'deniz', {
    voice: { mode: 'push-to-talk' },
    keybinds: [{ action: 'pushToTalk', keys: ['F8'], global: false }],
  })
  await isHeard(false)
  await speaker.keyboard.down('F8')
  await isHeard(true)
  await speaker.keyboard.up('F8')
  await isHeard(false)

  // Signing out leaves the room first, while the server still knows the person.
  await speaker.keyboard.press('Control+k')
  await speaker.getByRole('combobox').fill('Çıkış yap')
  await speaker.getByRole('option', { name: 'Çıkış yap', exact: true }).click()
  await speaker.waitForURL('**/login')
  const farewells = (await controls.log()).requests.filter(({ path }) => /leave|logout/.test(path))
  // Compares the order as well as the statuses, and a repeated request would fail too.
  expect(farewells.map(({ path, status }) => [path, status])).toEqual([
    ['/voice/leave', 204],
    ['/auth/logout', 204],
  ])
  await listener.close()
})
