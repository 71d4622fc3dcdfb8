import type { RuleTestResult } from './ruleTest'
import type { RuleTestReply, RuleTestRequest } from './ruleTest.worker'

/** Longer than any sensible expression needs. */
const RUN_LIMIT_MS = 1000

/** `failed` when there is no worker to ask. */
export type RuleTestAnswer = RuleTestResult | { kind: 'tooSlow' | 'failed' }

export type RuleUnderTest = NonNullable<RuleTestRequest['rule']>

/**
 * Tests samples in a worker. Some expressions run for minutes, and the page contains an unsaved rule, so the worker is
 * ended and never the page. Of the samples that come while it works, only the last is tested.
 */
export class RuleTester {
  private worker: Worker | null = null
  /** The rule that the worker already has. */
  private knownRule: RuleUnderTest | null = null
  private isAsking = false
  private waiting: [RuleUnderTest, string] | null = null
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly createWorker: () => Worker,
    private readonly tell: (answer: RuleTestAnswer) => void,
  ) {}

  ask(rule: RuleUnderTest, sample: string): void {
    if (this.isAsking) {
      this.waiting = [rule, sample]
      return
    }
    this.isAsking = true
    const isLoaded = this.worker !== null
    this.worker ??= this.startWorker()
    const request: RuleTestRequest = rule === this.knownRule ? { sample } : { rule, sample }
    this.knownRule = rule
    this.worker.postMessage(request)
    if (isLoaded) this.startClock()
  }

  end(): void {
    this.dropWorker()
    this.waiting = null
    this.isAsking = false
  }

  private startWorker(): Worker {
    const worker = this.createWorker()
    worker.onmessage = ({ data }: MessageEvent<RuleTestReply>) => {
      if (data === 'ready') this.startClock()
      else this.answer(data)
    }
    worker.onerror = () => this.giveUp('failed')
    return worker
  }

  private startClock(): void {
    this.timer = setTimeout(() => this.giveUp('tooSlow'), RUN_LIMIT_MS)
  }

  private giveUp(kind: 'tooSlow' | 'failed'): void {
    this.dropWorker()
    this.answer({ kind })
  }

  private dropWorker(): void {
    clearTimeout(this.timer)
    this.worker?.terminate()
    this.worker = null
    this.knownRule = null
  }

  private answer(answer: RuleTestAnswer): void {
    clearTimeout(this.timer)
    this.isAsking = false
    const next = this.waiting
    this.waiting = null
    if (next) this.ask(...next)
    else this.tell(answer)
  }
}
