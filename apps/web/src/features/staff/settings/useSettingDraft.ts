import { useToast } from '@kelva/ui'
import { hashKey, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import type { SettingKey, SettingValues, StaffSetting } from '../../../core/domain/staff/settings'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { isHeld, SudoCancelledError, staffQueryKeys, useStaffErrorText, useStaffI18n, useSudo } from '../kit'
import { saveSetting, storedSetting, valueInForce } from './api'
import { fieldsOverNewest } from './overNewest'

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
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const { run: withCode } = useSudo()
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
  const { base, error } = state
  const draft: Value = { ...base, ...state.edits }
  const change = (next: (current: State<Value>) => Partial<State<Value>>) =>
    setState((current) => ({ ...current, ...next(current) }))

  async function store() {
    const sent = pick(draft, (name) => !isSame(draft[name], base[name]))
    change(() => ({ sent, error: null }))
    try {
      const answer = await withCode(() => saveSetting(key, sent, base))
      toast({ tone: 'success', title: t(isHeld(answer) ? 'approvals.requestedToast' : 'actions.saved') })
      if (isHeld(answer)) void queryClient.invalidateQueries({ queryKey: ['staff', 'approvals'] })
      if (key === 'economy') void queryClient.invalidateQueries({ queryKey: staffQueryKeys.economy })
      void queryClient.invalidateQueries({ queryKey: ['staff', 'audit'] })
      await Promise.all([
        queryClient.invalidateQueries({ queryKey: staffQueryKeys.settings }),
        queryClient.invalidateQueries({ queryKey: staffQueryKeys.automod }),
      ])
      const isReadAgain = queryClient.getQueryState(staffQueryKeys.settings)?.isInvalidated === false
      const read = isReadAgain && storedSetting(queryClient.getQueryData(staffQueryKeys.settings), key)
      change((current) => {
        const now = read ? read.value : isHeld(answer) ? current.base : { ...current.base, ...sent }
        const isWaiting = isHeld(answer) && !RETURNS_WHEN_HELD.has(key) && isSame(now, base)
        const later = pick(current.edits as Value, (name) => !isSame(current.edits[name], sent[name]))
        const edits = isWaiting ? current.edits : fieldsOverNewest(later, { ...base, ...sent }, now)
        return { base: now, edits, sent: null }
      })
    } catch (problem) {
      change(() => ({ sent: null, error: problem instanceof SudoCancelledError ? null : errorText(problem) }))
    }
  }

  return {
    draft,
    setDraft: (next) =>
      // Back to the old value is a change too once the new one is on its way.
      change(({ base, sent }) => ({
        edits: pick(next, (name) => !isSame(next[name], base[name]) || (sent !== null && name in sent)),
      })),
    dirty: !isSame(draft, base),
    busy,
    error,
    save: async () => void (await run(store)),
    reset: () => change(() => ({ edits: {}, error: null })),
  } satisfies SettingDraft<Key>
}
