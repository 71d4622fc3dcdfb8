/*
 * Runs two bare media clients in one voice room and measures what really arrives at the other end.
 * `sitDown` opens the pages, and `received` adds up the inbound statistics of the remote tracks.
 * The later parts reuse the same room, so each relies on the state before it: both cameras are
 * still on while the screen is shared.
 */
import { received, sitDown } from './mediaClient'
import { expect, test } from './platform'

test('two people in a voice room hear and see each other', async ({ browser, platform, controls }) => {
  const { communities } = await controls.world()
  const channelId = Object.values(communities).find(({ channels }) => channels.Mola)!.channels.Mola!
  const people = await Promise.all(['deniz', 'ece'].map((name) => sitDown(browser, platform.url, name, channelId)))
  await Promise.all(people.map((page) => page.evaluate(() => window.room.localParticipant.enableCameraAndMicrophone())))
  for (const page of people) {
    await expect.poll(async () => (await received(page)).energy).toBeGreaterThan(0.01)
    await expect.poll(async () => (await received(page)).frames).toBeGreaterThan(5)
    expect((await received(page)).width).toBeGreaterThan(300)
  }

  // A screen that is shared again is received again, and nothing is left of the earlier share.
  const [viewer, sharer] = people
  const lines: (number | undefined)[] = []
  for (let share = 0; share < 2; share += 1) {
    await sharer!.evaluate(() => window.room.localParticipant.setScreenShareEnabled(true))
    // Counts streams with decoded frames: the camera and the screen make 2, and after the share
    // ends the camera alone makes 1.
    await expect.poll(async () => (await received(viewer!)).videos).toBe(2)
    await sharer!.evaluate(() => window.room.localParticipant.setScreenShareEnabled(false))
    await expect.poll(async () => (await received(viewer!)).videos).toBe(1)
    // Taken after each share has ended, so a transceiver left over from one would make the second
    // number larger.
    lines.push(await sharer!.evaluate(() => window.room.engine.pcManager?.publisher.getTransceivers().length))
  }
  expect(lines).toEqual([2, 2])

  // After a lost signalling socket, people learn who came and went meanwhile.
  const [deniz] = people
  // Refused before the break, or the client could be back before the others come and go.
  await controls.refuseMedia({ user: 'deniz' })
  await controls.breakMedia('deniz')
  await people[1]!.evaluate(() => window.room.disconnect())
  await controls.joinVoice('can', channelId, { speaks: true })
  await controls.refuseMedia({ user: 'deniz', refuse: false })
  const others = () => deniz!.evaluate(() => [...window.room.remoteParticipants.values()].map(({ name }) => name))
  await expect.poll(others).toEqual(['Can Aksoy'])
  await Promise.all(people.map((page) => page.close()))
})
