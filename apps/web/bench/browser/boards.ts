/** Measures the costs of a task board as it fills: opening it, a key in its search, and dragging a card. */

import { BOARD_LIMITS, BOARD_PRIORITIES } from '@kelva/contract/boards'
import { chromium, type Page } from '@playwright/test'
import { createBoard, createCard } from '../../../../sandbox/src/boards/boards'
import { createSandbox, SAMPLE_PASSWORD } from '../../../../sandbox/src/index'
import { DIST, findChromium } from '../../../../scripts/prepare.mjs'
import { busyTimeOf, median } from '../parts/busyTime'

const CARDS = [200, BOARD_LIMITS.openCardsPerBoard] as const
const OPENINGS = 5
/**
 * 15 characters, by which the typing time is divided. The two numbers in it match different sets
 * of the titles made by `fillBoard`.
 */
const KEYS = 'kart 1 kart 12 '
const MOVES = 40
const MOVE_INTERVAL_MS = 40
/** Far longer than its work in the background takes. */
const REST_MS = 1000

const { platform, url, close } = await createSandbox({ port: 0, staticDir: DIST, testControls: true })
const browser = await chromium.launch({ executablePath: findChromium() ?? undefined })

/** A board with the greatest number of columns, and with the given number of realistic cards. */
function fillBoard(count: number) {
  const { world } = platform
  const community = [...world.communities.values()].find(({ name }) => name === 'Kuzey Işığı')!
  const people = [...community.members.keys()]
  const lists = Array.from({ length: BOARD_LIMITS.listsPerBoard }, (_, index) => ({
    id: world.newId(),
    name: `Sütun ${index + 1}`,
    wipLimit: null,
  }))
  const board = createBoard(world, community.id, {
    name: `${count} kart`,
    description: '',
    template: 'software',
    lists,
  })
  // Everything derives from the index, so each run gets the same mix. Card 9, for example, has one
  // label, is due in nine hours, and takes up to four people starting from the third member. Cards
  // go round the columns, and every second one has no due date.
  for (let index = 0; index < count; index++) {
    createCard(world, board, {
      listId: lists[index % lists.length]!.id,
      title: `Kart ${index}`,
      creatorId: community.ownerId,
      priority: BOARD_PRIORITIES[index % 6] ?? null,
      dueAt: index % 2 ? world.iso(world.now() + index * 3_600_000) : null,
      labelIds: board.labels.slice(0, index % 4).map(({ id }) => id),
      assigneeIds: people.slice(index % 7, (index % 7) + (index % 5)),
      reminded: 'overdue',
    })
  }
  return board
}

async function measure(page: Page, name: string) {
  const busy = await busyTimeOf(page)
  const costOf = async (work: () => Promise<unknown>) => {
    // Lets earlier work in the background finish, so it is not charged to this measurement.
    await page.waitForTimeout(REST_MS)
    const before = await busy()
    await work()
    // Waits again, so that work which the action put off still counts as its cost.
    await page.waitForTimeout(REST_MS)
    return (await busy()) - before
  }
  // A locator searches anew at each use, so this one serves every opening of the board.
  const first = page.getByRole('button', { name: 'Kart 0', exact: true })
  const openings: number[] = []
  // Runs once more than `OPENINGS`, because the result leaves out the first. Six openings give
  // five values for the median.
  for (let opening = 0; opening <= OPENINGS; opening++) {
    openings.push(
      await costOf(async () => {
        // Matches the start only, as the link's name may go on after the board's name.
        await page.getByRole('link', { name: new RegExp(`^${name}`) }).click()
        await first.waitFor()
      }),
    )
    // Not after the last opening: the search and the drag below need the board to stay open.
    if (opening < OPENINGS) await page.getByRole('link', { name: 'Tüm panolar' }).click()
  }
  const search = page.getByRole('textbox', { name: 'Kartlarda ara' })
  const typing = await costOf(() => search.pressSequentially(KEYS, { delay: MOVE_INTERVAL_MS }))
  // The filter has to go before the drag, which starts at the first card. It is cleared outside
  // `costOf`, so this is not part of the cost of a key.
  await search.fill('')

  const { x, y } = (await first.boundingBox())!
  await page.mouse.move(x + 20, y + 20)
  await page.mouse.down()
  // Picks the card up before the measurement begins, so that only the movements are counted, not
  // the start of the drag.
  await page.mouse.move(x + 60, y + 40, { steps: 5 })
  const dragging = await costOf(async () => {
    for (let move = 0; move < MOVES; move++) {
      // Moves to the right by 12 pixels each time, 468 in all, while the height runs through ten
      // steps from 0 to 180 and starts again. The card thus passes over different places.
      await page.mouse.move(x + 60 + move * 12, y + 40 + (move % 10) * 20)
      await page.waitForTimeout(MOVE_INTERVAL_MS)
    }
  })
  await page.keyboard.press('Escape')
  await page.mouse.up()
  // The first opening warms up.
  return { opening: median(openings.slice(1)), key: typing / KEYS.length, move: dragging / MOVES }
}

try {
  // Both boards exist before the first measurement, so the two are measured in the same world and
  // differ in their own cards.
  const boards = CARDS.map(fillBoard)
  // The locale matters: `measure` finds its links and its search by their Turkish names.
  const context = await browser.newContext({ baseURL: url, locale: 'tr-TR', viewport: { width: 1440, height: 900 } })
  // Requests of the context share its cookies with its pages, so the page opened next is already
  // logged in.
  await context.request.post('/api/v1/auth/login', { data: { login: 'deniz', password: SAMPLE_PASSWORD } })
  const page = await context.newPage()
  await page.goto(`/c/${boards[0]!.communityId}/boards`)
  const few = await measure(page, boards[0]!.name)
  // `measure` ends on an open board but expects to start from the list of boards.
  await page.getByRole('link', { name: 'Tüm panolar' }).click()
  const many = await measure(page, boards[1]!.name)
  for (const [what, part] of [
    ['Opening a board', 'opening'],
    ['A key in its search', 'key'],
    ['A movement of a dragged card', 'move'],
  ] as const) {
    const ratio = (many[part] / few[part]).toFixed(1)
    console.log(
      `${what} with ${CARDS[1]} cards keeps the page busy for ${many[part].toFixed(1)} ms, ${ratio} times as long as with ${CARDS[0]}.`,
    )
  }
} finally {
  // Also runs when a measurement fails, as an open browser or sandbox could keep the process
  // alive.
  await browser.close()
  await close()
}
