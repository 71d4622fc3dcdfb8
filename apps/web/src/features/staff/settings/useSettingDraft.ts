import type { SettingKey, SettingValues, StaffSetting } from '@kelva/contract/staff/settings'
import { hashKey, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { fieldsOverNewest, isHeld, SudoCancelledError, staffQueryKeys, useStaffErrorText, useStaffWrite } from '../kit'
import { saveSetting, storedSetting, valueInForce } from './api'

export interface SettingDraft<Key extends SettingKey> {
  draft: SettingValues[Key]
  /** Takes the whole value; copy the draft and change a field, so that its fields keep their order. */
  setDraft: (value: SettingValues[Key]) => void
  dirty: boolean
  busy: boolean
  error: string | null
  save: () => Promise<void>
  reset: () => void
}

/** The same for equal values, in whatever order their fields came. */
const textOf = (value: unknown) => hashKey([value])
const isSame = (one: unknown, other: unknown) => textOf(one) === textOf(other)

/** The fields that pass, by their names. */
function pick<Value extends object>(value: Value, passes: (name: keyof Value) => boolean): Partial<Value> {
  return Object.fromEntries(Object.entries(value).filter(([name]) => passes(name as keyof Value))) as Partial<Value>
}

/** A change of these that waits for a second person leaves the draft: until then the stored value stands. */
const RETURNS_WHEN_HELD: ReadonlySet<SettingKey> = new Set(['signupAge', 'deviceVerification'])

interface State<Value> {
  /** What the page last handed in, as text. */
  given: string
  /** The value in force. After a save it is known here a moment before the page hands it in. */
  base: Value
  edits: Partial<Value>
  /** The edits that a save is carrying. */
  sent: Partial<Value> | null
  error: string | null
}

/**
 * A platform setting being edited. What somebody else stores takes the place of the edits; what is changed while one's own
 * save runs stays.
 */
export function useSettingDraft<Key extends SettingKey>(key: Key, stored: StaffSetting<Key> | undefined) {
  type Value = SettingValues[Key]
  const write = useStaffWrite()
  const errorText = useStaffErrorText()
  const queryClient = useQueryClient()
  const { isBusy: busy, run } = useOneAtATime()

  const value = valueInForce(stored, key)
  const given = textOf(value)
  const [state, setState] = useState<State<Value>>({ given, base: value, edits: {}, sent: null, error: null })
  if (state.given !== given) {
    const keepsEdits = state.sent || isSame(value, state.base)
    setState({ ...state, given, base: value, ...(!keepsEdits && { edits: {}, error: null }) })
  }
  const { base } = state
  const draft: Value = { ...base, ...state.edits }
  const dirty = !isSame(draft, base)
  const change = (next: (current: State<Value>) => Partial<State<Value>>) =>
    setState((current) => ({ ...current, ...next(current) }))

  /** What is stored by now, handed to every card too; undefined where it cannot be told. */
  async function readAgain() {
    const keys = [staffQueryKeys.settings, staffQueryKeys.automod]
    await Promise.all(keys.map((queryKey) => queryClient.invalidateQueries({ queryKey })))
    const isRead = queryClient.getQueryState(staffQueryKeys.settings)?.isInvalidated === false
    return isRead ? storedSetting(queryClient.getQueryData(staffQueryKeys.settings), key)?.value : undefined
  }

  async function store() {
    const sent = pick(draft, (name) => !isSame(draft[name], base[name]))
    change(() => ({ sent, error: null }))
    let outcome: 'made' | 'waits' | 'failed' | 'cancelled'
    let error: string | null = null
    try {
      const refresh = key === 'economy' ? [staffQueryKeys.economy] : []
      outcome = isHeld(await write(() => saveSetting(key, sent, base), { refresh })) ? 'waits' : 'made'
    } catch (problem) {
      outcome = problem instanceof SudoCancelledError ? 'cancelled' : 'failed'
      if (outcome === 'failed') error = errorText(problem)
    }
    // After a failure too: the change may have been made and only its answer lost.
    const read = outcome === 'cancelled' ? undefined : await readAgain()
    change((current) => {
      const now = read ?? (outcome === 'made' ? { ...current.base, ...sent } : current.base)
      const isTaken = outcome === 'made' || (outcome === 'waits' && (RETURNS_WHEN_HELD.has(key) || !isSame(now, base)))
      const later = pick(current.edits as Value, (name) => !isSame(current.edits[name], sent[name]))
      const edits = isTaken
        ? fieldsOverNewest(later, { ...base, ...sent }, now)
        : fieldsOverNewest(current.edits, base, now)
      return { base: now, edits, sent: null, error }
    })
  }

  return {
    draft,
    setDraft: (next) =>
      // Back to the old value is a change too once the new one is on its way.
      change(({ base, sent }) => ({
        edits: pick(next, (name) => !isSame(next[name], base[name]) || (sent !== null && name in sent)),
      })),
    dirty,
    busy,
    // Of a failure that has stored everything after all, nothing is said.
    error: dirty ? state.error : null,
    save: async () => void (await run(store)),
    reset: () => change(() => ({ edits: {}, error: null })),
  } satisfies SettingDraft<Key>
}
