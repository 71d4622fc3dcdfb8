/** Runs a journey again and again, each time with another of its network steps going wrong. */
import type { Fault, RequestMatch } from './controls'
import type { TestClient } from './testClient'

/** What can happen to one step: it never arrives, its answer is lost, it is refused, it is answered late. */
export const STEP_FAULTS = {
  cut: { kind: 'cut', at: 'request' },
  lost: { kind: 'cut', at: 'answer' },
  refused: { kind: 'refuse', status: 500 },
  late: { kind: 'delay', at: 'answer', ms: 700 },
} as const satisfies Record<string, Fault>

export type StepFault = keyof typeof STEP_FAULTS

export interface FaultRun {
  fault: StepFault
  /** Which step fails, from 1. */
  step: number
}

export interface FaultLoopOptions {
  client: TestClient
  /** Which requests count as steps; all of the REST interface without it. */
  match?: Omit<RequestMatch, 'skip' | 'times'>
  faults?: StepFault[]
  /** Puts everything in place before the faults begin. */
  prepare?: (run: FaultRun) => Promise<void>
  journey: (run: FaultRun) => Promise<void>
  /** Looks whether both sides agree; the network is whole again by then. */
  check: (run: FaultRun) => Promise<void>
  maxSteps?: number
}

/** Ends when a journey had no further step to fail; returns how many runs it took. */
export async function faultLoop(options: FaultLoopOptions): Promise<number> {
  const { client, match = {}, faults = Object.keys(STEP_FAULTS) as StepFault[], maxSteps = 100 } = options
  let runs = 0
  for (const fault of faults) {
    for (let step = 1; ; step++) {
      if (step > maxSteps) throw new Error(`The journey still had steps to fail after ${maxSteps}`)
      const run = { fault, step }
      await options.prepare?.(run)
      const active = await client.fault({ ...match, skip: step - 1, times: 1 }, STEP_FAULTS[fault])
      let struck = false
      try {
        await options.journey(run)
        struck = (await active.counts()).hits > 0
        await active.remove()
        await options.check(run)
      } catch (error) {
        throw new Error(`Step ${step} ${fault}: ${error instanceof Error ? error.message : error}`, { cause: error })
      } finally {
        await active.remove()
      }
      runs += 1
      if (!struck) break
    }
  }
  return runs
}
