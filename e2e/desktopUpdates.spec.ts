/*
 * Lets an old version of the program meet a release feed and follows it through its start window,
 * called splash.html. A plain file in the computer's folder plays the installed program, so
 * reading it afterwards tells whether it was replaced. The feed belongs to one test, while the
 * computer, its folder and the runs come from the shared fixture.
 */
import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test as base, type DesktopComputer, expect } from './desktopHost'
import { createReleaseFeed, type ReleaseFeed } from './releaseFeed'

const test = base.extend<{ feed: ReleaseFeed }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads a fixture's needs from this pattern
  feed: async ({}, use) => {
    const feed = await createReleaseFeed()
    await use(feed)
    feed.close()
  },
})

/** The program as one file that replaces itself, the form that updates itself on Linux. */
const image = (computer: DesktopComputer) => join(computer.folder, 'KELVA.AppImage')

/**
 * The file has to exist before the start, because APPIMAGE points to it. These variables are laid
 * over the fixture's, so the empty KELVA_SKIP_LAUNCHER replaces its '1' and the start window
 * appears.
 */
function startOldVersion(computer: DesktopComputer, feed: ReleaseFeed) {
  writeFileSync(image(computer), 'the old program')
  const environment = {
    KELVA_SKIP_LAUNCHER: '',
    KELVA_UPDATE_FEED_URL: feed.url,
    KELVA_FORCE_DEV_UPDATES: '1',
    APPIMAGE: image(computer),
    XDG_CACHE_HOME: join(computer.folder, 'cache'),
  }
  return computer.start([], environment, { version: '1.0.0' })
}

test.skip(process.platform !== 'linux', 'the feed offers a program for Linux')

test('a newer version is downloaded before the start, replaces the program and opens', async ({ computer, feed }) => {
  // The release stays on its way until arrive() is called, which leaves time to see the progress
  // and to remove the file.
  let arrive = () => {}
  const arrives = new Promise<void>((resolve) => {
    arrive = resolve
  })
  // A shell script that waits for its parent process to end and then runs the host as 1.1.0. It is
  // kept to be compared with the replaced file at the end.
  const program = computer.programOf('1.1.0')
  feed.offer('1.1.0', program, { arrives })

  const old = await startOldVersion(computer, feed)
  const launcher = await old.page('splash.html')
  await launcher.getByText('Güncelleme indiriliyor').waitFor()
  await launcher.getByRole('progressbar').waitFor()

  // The program cannot be replaced at first, as when another one keeps it in use.
  rmSync(image(computer))
  arrive()
  await launcher.getByText('Güncelleme başarısız').waitFor()
  // With the file back in its place, the second attempt can replace it.
  writeFileSync(image(computer), 'the old program')
  await launcher.getByRole('button', { name: 'Tekrar dene' }).click()
  await old.ended

  // The new run is started by the replaced program and not by the test, so it is awaited with
  // started() instead of start().
  const next = await computer.started()
  expect(next.version).toBe('1.1.0')
  expect(readFileSync(image(computer), 'utf8')).toBe(program)
})

test('an unsupported version leads to the download page; a supported one starts although its update is damaged', async ({
  computer,
  feed,
  controls,
}) => {
  // The running version is 1.0.0, just below this limit.
  await controls.supportDesktopFrom('1.0.1')
  const host = await startOldVersion(computer, feed)
  const launcher = await host.page('splash.html')
  await launcher.getByText('Bu sürüm (1.0.0) artık desteklenmiyor', { exact: false }).waitFor()
  await launcher.getByRole('button', { name: 'İndirme sayfası' }).click()
  await expect.poll(() => host.hands.opened()).toEqual(['https://kelva.example/indir/'])

  await controls.supportDesktopFrom(null)
  // The content differs from what is announced, which makes the download a damaged one.
  feed.offer('1.1.0', 'something else', { announced: 'the new program' })
  await launcher.getByRole('button', { name: 'Tekrar dene' }).click()
  await launcher.getByRole('button', { name: 'Mevcut sürümle devam et' }).click()
  await (await host.page()).getByRole('button', { name: 'Giriş yap', exact: true }).waitFor()
  await expect.poll(async () => (await host.hands.windows()).length).toBe(1)
  // The damaged download has left the installed file untouched.
  expect(readFileSync(image(computer), 'utf8')).toBe('the old program')
})
