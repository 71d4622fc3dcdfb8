import { expect, test } from 'vitest'
import { createWriteBook } from './writeBook'

function randomFrom(seed: number) {
  let state = seed * 2_654_435_761 + 1
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return state / 2 ** 32
  }
}

test('after quick changes to and fro the screen shows what the server holds, also when answers are late or lost', async () => {
  for (let seed = 1; seed <= 500; seed++) {
    const random = randomFrom(seed)
    const book = createWriteBook<boolean>()
    const server = { pinned: false }
    const requests: (() => void)[] = []
    const answers: (() => void)[] = []
    const events: boolean[] = []
    let shown = false

    const toggle = () => {
      const to = !shown
      const request = () =>
        new Promise<void>((resolve, reject) => {
          requests.push(() => {
            const isRefused = random() < 0.2
            if (!isRefused && server.pinned !== to) {
              server.pinned = to
              events.push(to)
            }
            const isLost = isRefused || random() < 0.3
            answers.push(() => (isLost ? reject(new Error('lost')) : resolve()))
          })
        })
      book.write('pin', { from: shown, to }, request, (_, known) => (shown = known)).catch(() => {})
      shown = to
    }
    const steps = [
      () => requests.shift()?.(),
      () => answers.splice(Math.floor(random() * answers.length), 1)[0]?.(),
      () => {
        const told = events.shift()
        if (told === undefined) return
        book.hear('pin', told)
        shown = told
      },
    ]
    for (let round = 0; round < 12 || requests.length + answers.length + events.length > 0; round++) {
      if (round < 12 && random() < 0.4) toggle()
      steps[Math.floor(random() * steps.length)]?.()
      await Promise.resolve()
      await Promise.resolve()
      await Promise.resolve()
    }
    expect(shown, `run ${seed}`).toBe(server.pinned)
  }
})
