import type { Page } from '@playwright/test'
import { faultLoop, type StepFault } from '../sandbox/src/index'
import { expect, test } from './platform'

const message = (page: Page, text: string) => page.locator('.qv-msg').filter({ hasText: text })

/** The texts of the messages with this mark, as the page shows them. */
const shown = (page: Page, mark: string) =>
  page
    .locator('.qv-msg-text')
    .filter({ hasText: mark })
    .evaluateAll((texts) => texts.map((text) => text.textContent?.replace('(düzenlendi)', '').trim()))

async function write(page: Page, text: string) {
  const box = page.getByRole('textbox', { name: /mesaj gönder/ })
  await box.fill(text)
  await box.press('Enter')
}

/** Picks an entry from the menu of a message. */
async function choose(page: Page, text: string, item: string, options?: { modifiers: ['Shift'] }) {
  await page.getByText(text, { exact: true }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: item }).click(options)
}

/** Repeats an action until it has worked, as a person does after a visible failure. */
async function until(isDone: () => Promise<boolean>, act: () => Promise<void>) {
  await expect(async () => {
    if (!(await isDone())) await act()
    expect(await isDone()).toBe(true)
  }).toPass({ intervals: [100, 300, 1000] })
}

// The longest journeys. Files start in alphabetical order, so these end long before the last ones.
for (const fault of ['cut', 'lost', 'refused', 'late'] satisfies StepFault[]) {
  test(`two people read the same, whichever request of a writer is ${fault}`, async ({ visit, controls }) => {
    test.setTimeout(240_000)
    const community = (await controls.world()).communities['Kuzey Işığı']!
    const path = `/c/${community.id}/${community.channels.oyun}`
    const writer = await visit('deniz', path)
    const reader = await visit('ece', path)
    await expect(message(reader, 'bu akşam takımda mısınız?')).toBeVisible({ timeout: 30_000 })

    const runs = await faultLoop({
      client: controls,
      match: { user: 'deniz', path: '/channels/*/messages*' },
      faults: [fault],
      async prepare({ step }) {
        await write(reader, `soru [${step}]`)
        await expect(message(writer, `soru [${step}]`)).toBeVisible()
      },
      async journey({ step }) {
        const mark = `[${step}]`
        await write(writer, `bir ${mark}`)
        await choose(writer, `soru ${mark}`, 'Yanıtla')
        await write(writer, `iki ${mark}`)
        await write(writer, `üç ${mark}`)
        await expect(writer.locator('.qv-msg:is(.is-pending, .is-failed)')).toHaveCount(0)

        await choose(writer, `üç ${mark}`, 'Düzenle')
        const editor = writer.getByRole('textbox', { name: 'Mesajı düzenle' })
        await editor.fill(`son ${mark}`)
        await until(
          async () => (await editor.count()) === 0,
          () => editor.press('Enter', { timeout: 1000 }),
        )

        // The writer's page hides it at once, and shows it again when the server refuses.
        const first = message(reader, `bir ${mark}`)
        await expect(first).toBeVisible()
        await until(
          async () => (await first.count()) === 0,
          async () => {
            const mine = message(writer, `bir ${mark}`)
            if (await mine.count()) await choose(writer, `bir ${mark}`, 'Mesajı sil', { modifiers: ['Shift'] })
          },
        )
      },
      async check({ step }) {
        const expected = ['soru', 'iki', 'son'].map((text) => `${text} [${step}]`)
        for (const page of [reader, writer]) await expect.poll(() => shown(page, `[${step}]`)).toEqual(expected)
      },
    })
    // Three messages, an edit, a deletion, and a last run in which no step was left to fail.
    expect(runs).toBeGreaterThan(5)
  })
}
