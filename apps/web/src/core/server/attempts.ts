/**
 * Making something once, however often it is asked for. When the server has done it but its answer never came, whoever
 * presses again must get what the first press has made.
 */
import type { Snowflake } from '@kelva/contract/records'
import { useId, useMemo } from 'react'
import { onAccountChange } from '../account/accountReset'
import { ApiError } from './api'
import { newRequestKey } from './requestKey'

/** So long after an unanswered try the same once more is meant as the same. Later it is another one. */
const OPEN_MS = 15 * 60_000

/** Nobody knows whether the server has done it. Proxies answer in its name when they have waited for too long. */
export const isUnanswered = (reason: unknown): boolean =>
  reason instanceof ApiError ? [0, 502, 503, 504].includes(reason.status) : reason instanceof DOMException

type Find<Made> = () => Promise<Made | undefined>

/**
 * `asked` says what is to be made: the same again is the same attempt. `send` gets its key, to go along as nonce or
 * `Idempotency-Key` where the server reads one. Where it reads none, `find` looks, only before a second sending, whether
 * the thing was made since the first press, and what it finds counts as the answer. The `find` of the first press is the
 * one that is asked, so it compares with what was known then.
 */
export type Attempt = <Made>(asked: unknown, send: (key: string) => Promise<Made>, find?: Find<Made>) => Promise<Made>

interface OpenAttempt {
  key: string
  triedAt: number
  find?: Find<unknown>
}

/** What was tried and got no answer. A refusal is an answer. */
const open = new Map<string, OpenAttempt>()
onAccountChange(() => open.clear())

/** The attempts of one place, for code that is no component. */
export const attemptsAt =
  (place: string): Attempt =>
  async <Made>(asked: unknown, send: (key: string) => Promise<Made>, find?: Find<Made>) => {
    const name = JSON.stringify([place, asked])
    const known = open.get(name)
    const earlier = known && Date.now() - known.triedAt < OPEN_MS ? known : undefined
    if (earlier?.find) {
      const made = (await earlier.find()) as Made | undefined
      if (made !== undefined) {
        open.delete(name)
        return made
      }
    }
    const { key, find: firstFind = find } = earlier ?? { key: newRequestKey() }
    try {
      const answer = await send(key)
      open.delete(name)
      return answer
    } catch (reason) {
      if (isUnanswered(reason)) open.set(name, { key, triedAt: Date.now(), find: firstFind })
      else open.delete(name)
      throw reason
    }
  }

/**
 * The `find` of an attempt whose things are read as a list. Give it what is known before anything is sent: of two things
 * with the same name, only the newer one can be what was made.
 */
export function madeSince<Thing extends { id: Snowflake }>(
  known: readonly Thing[] | undefined,
  read: () => Promise<readonly Thing[]>,
  isIt: (thing: Thing) => boolean,
): Find<Thing> {
  const ids = new Set(known?.map(({ id }) => id))
  return async () => (await read()).find((thing) => !ids.has(thing.id) && isIt(thing))
}

/** With a `place`, an attempt outlives the dialog that it was made in, and is found from the next one. */
export function useAttempt(place?: string): Attempt {
  const id = useId()
  return useMemo(() => attemptsAt(place ?? id), [place, id])
}
