import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import {
  SETTING_DEFAULTS,
  type SettingKey,
  type SettingValues,
  type StaffSetting,
} from '../../../core/domain/staff/settings'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { isHeld, SudoCancelledError, staffQueryKeys, useStaffErrorText, useStaffI18n, useSudo } from '../kit'
import { saveSetting, settingsQuery, storedSetting } from './api'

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

const textOf = (value: unknown) => JSON.stringify(value)

/** The fields of one value that the other has otherwise. */
function differing<Value extends object>(value: Partial<Value>, other: Partial<Value>): Partial<Value> {
  const names = (Object.keys(value) as (keyof Value)[]).filter((name) => textOf(value[name]) !== textOf(other[name]))
  return Object.fromEntries(names.map((name) => [name, value[name]])) as Partial<Value>
}

/** When the held ones wait for a second person, the stored value is what stands, and the card says so. */
const RETURNS_WHEN_HELD: ReadonlySet<SettingKey> = new Set(['signupAge', 'deviceVerification'])

interface State<Value> {
  /** The stored value that the edits belong to, as text. */
  of: string
  edits: Partial<Value>
  error: string | null
  /** A save is under way: a new stored value is its work. `null` until it has been sent. */
  saving: { sent: Partial<Value> | null } | null
  /** What the last save left stored. */
  saved: { text: string; sent: Partial<Value> } | null
}

/**
 * A platform setting being edited. What somebody else stores takes the place of the edits; what is changed while one's own
 * save runs stays. A save writes only what was edited over the newest value: nobody turns a colleague's switch back by
 * saving a number beside it.
 */
export function useSettingDraft<Key extends SettingKey>(key: Key, stored: StaffSetting<Key> | undefined) {
  type Value = SettingValues[Key]
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const { run: withCode } = useSudo()
  const errorText = useStaffErrorText()
  const queryClient = useQueryClient()
  const { isBusy: busy, run } = useOneAtATime()

  const base: Value = stored?.value ?? SETTING_DEFAULTS[key]
  const baseText = textOf(base)
  const [state, setState] = useState<State<Value>>({ of: baseText, edits: {}, error: null, saving: null, saved: null })
  if (state.of !== baseText) {
    const own = state.saving ?? (state.saved?.text === baseText ? state.saved : null)
    const edits = own ? differing(state.edits, own.sent ?? {}) : {}
    setState({ ...state, of: baseText, edits })
  }
  const draft: Value = { ...base, ...state.edits }
  const change = (next: Partial<State<Value>>) => setState((current) => ({ ...current, ...next }))

  async function store() {
    change({ error: null, saving: { sent: null } })
    const sent = differing<Value>(draft, base)
    try {
      const newest = storedSetting(await queryClient.fetchQuery({ ...settingsQuery, staleTime: 0 }), key)
      const value: Value = { ...(newest?.value ?? SETTING_DEFAULTS[key]), ...sent }
      change({ saving: { sent } })
      const answer = await withCode(() => saveSetting(key, value))
      toast({ tone: 'success', title: t(isHeld(answer) ? 'approvals.requestedToast' : 'actions.saved') })
      if (isHeld(answer)) {
        void queryClient.invalidateQueries({ queryKey: ['staff', 'approvals'] })
        if (RETURNS_WHEN_HELD.has(key)) change({ edits: {} })
      }
      void queryClient.invalidateQueries({ queryKey: ['staff', 'audit'] })
      if (key === 'economy') void queryClient.invalidateQueries({ queryKey: staffQueryKeys.economy })
      await Promise.all([
        queryClient.invalidateQueries({ queryKey: staffQueryKeys.settings }),
        queryClient.invalidateQueries({ queryKey: staffQueryKeys.automod }),
      ])
      const now = storedSetting(queryClient.getQueryData(staffQueryKeys.settings), key)
      change({ saving: null, saved: { text: textOf(now?.value ?? SETTING_DEFAULTS[key]), sent } })
    } catch (error) {
      change({ saving: null, error: error instanceof SudoCancelledError ? null : errorText(error) })
    }
  }

  return {
    draft,
    setDraft: (value) => change({ edits: differing<Value>(value, base) }),
    dirty: textOf(draft) !== baseText,
    busy,
    error: state.error,
    save: async () => void (await run(store)),
    reset: () => change({ edits: {} }),
  } satisfies SettingDraft<Key>
}
