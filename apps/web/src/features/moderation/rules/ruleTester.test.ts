import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { newRuleDraft } from './ruleDraft'
import type { RuleTestReply, RuleTestRequest } from './ruleTest.worker'
import { type RuleTestAnswer, RuleTester } from './ruleTester'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

const rule = { draft: newRuleDraft('KEYWORD', ''), links: { inviteHosts: [], ownHosts: [], ownInviteCodes: [] } }
const none: RuleTestReply = { kind: 'none' }

function start() {
  const workers: { asked: RuleTestRequest[]; ended: boolean; say: (reply: RuleTestReply) => void }[] = []
  const answers: RuleTestAnswer[] = []
  const tester = new RuleTester(
    () => {
      const worker = {
        asked: [] as RuleTestRequest[],
        ended: false,
        onmessage: (_: { data: RuleTestReply }) => {},
        say: (data: RuleTestReply) => worker.onmessage({ data }),
        postMessage: (request: RuleTestRequest) => void worker.asked.push(request),
        terminate: () => {
          worker.ended = true
        },
      }
      workers.push(worker)
      return worker as unknown as Worker
    },
    (answer) => void answers.push(answer),
  )
  return { workers, answers, tester }
}

test('a slow expression ends its worker, never the page, and the next question gets a new one', () => {
  const { workers, answers, tester } = start()
  tester.ask(rule, 'aaa')
  // Code that loads slowly does not count as a slow expression.
  vi.advanceTimersByTime(5000)
  expect(answers).toEqual([])
  workers[0]!.say('ready')
  vi.advanceTimersByTime(1000)
  expect(answers).toEqual([{ kind: 'tooSlow' }])
  expect(workers[0]!.ended).toBe(true)
  tester.ask(rule, 'b')
  expect(workers[1]!.asked).toEqual([{ rule, sample: 'b' }])
})

test('of texts typed meanwhile only the last is tested, and the rule is sent to the worker once', () => {
  const { workers, answers, tester } = start()
  for (const sample of ['a', 'ab', 'abc']) tester.ask(rule, sample)
  workers[0]!.say('ready')
  workers[0]!.say({ kind: 'match', matched: 'a' })
  expect(answers).toEqual([])
  workers[0]!.say(none)
  vi.advanceTimersByTime(5000)
  expect(answers).toEqual([none])
  expect(workers[0]!.asked).toEqual([{ rule, sample: 'a' }, { sample: 'abc' }])
  expect(workers).toHaveLength(1)
})
