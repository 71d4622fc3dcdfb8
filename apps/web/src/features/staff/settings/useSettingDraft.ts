import {
  SETTING_DEFAULTS,
  type SettingKey,
  type SettingValues,
  type StaffSetting,
} from '@kelva/contract/staff/settings'
import { hashKey, useQueryClient } from '@tanstack/react-query'
import { useCallback, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'
import { useDraft } from '../../../shell/parts/draft'
import type { Merges } from '../../../shell/parts/edits'
import {
  fromLeaves,
  isHeld,
  type Leaves,
  listMerges,
  SudoCancelledError,
  staffQueryKeys,
  toLeaves,
  useStaffI18n,
  useStaffSubmission,
  useStaffWrite,
} from '../kit'
import { saveSetting, storedSetting, valueInForce } from './api'

export interface SettingDraft<Key extends SettingKey> {
  draft: SettingValues[Key]
  /** Takes the whole value; copy the draft and change a field. */
  setDraft: (value: SettingValues[Key]) => void
  dirty: boolean
  busy: boolean
  error: string | null
  save: () => Promise<void>
  reset: () => void
}

/** The same for equal values, in whatever order their fields came. */
const textOf = (value: unknown) => hashKey([value])

/** A change of these that waits for a second person leaves the draft: until then the stored value stands. */
const RETURNS_WHEN_HELD: ReadonlySet<SettingKey> = new Set(['signupAge', 'deviceVerification'])

const MERGES = Object.fromEntries(
  Object.entries(SETTING_DEFAULTS).map(([key, value]) => [key, listMerges(toLeaves(value))]),
) as Record<SettingKey, Merges<Leaves>>

/** The save has gone well and stored nothing yet. */
const WAITS = new Error('waits for a second person')

/**
 * A platform setting being edited. Colleagues may store it meanwhile: their fields show at once, and whoever has changed the
 * same one is told before they take its place.
 */
export function useSettingDraft<Key extends SettingKey>(key: Key, stored: StaffSetting<Key> | undefined) {
  type Value = SettingValues[Key]
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const queryClient = useQueryClient()
  const { isSending: busy, error, setError, submit } = useStaffSubmission()

  const given = valueInForce(stored, key)
  const givenText = textOf(given)
  /** What was read after a save, a moment before the page hands it in. */
  const [known, setKnown] = useState<{ inPlaceOf: string; value: Value } | null>(null)
  if (known && known.inPlaceOf !== givenText) setKnown(null)
  const base = known?.inPlaceOf === givenText ? known.value : given
  const baseText = textOf(base)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every read brings a new object, mostly with the old value
  const leaves = useMemo(() => toLeaves(base), [baseText])

  const {
    value = leaves,
    dirty,
    overtaken,
    update,
    reset: resetEdits,
    save: saveEdits,
  } = useDraft(leaves, key, MERGES[key])
  const draft = fromLeaves(value, base)

  /** What is stored by now, handed to every card too; undefined where it cannot be told. */
  async function readAgain() {
    const keys = [staffQueryKeys.settings, staffQueryKeys.automod]
    await Promise.all(keys.map((queryKey) => queryClient.invalidateQueries({ queryKey })))
    const isRead = queryClient.getQueryState(staffQueryKeys.settings)?.isInvalidated === false
    return isRead ? storedSetting(queryClient.getQueryData(staffQueryKeys.settings), key)?.value : undefined
  }

  async function store() {
    const refresh = key === 'economy' ? [staffQueryKeys.economy] : []
    // At once: whether a lost answer matters is judged by what the draft lies over.
    const show = (value: Value | undefined) => value && flushSync(() => setKnown({ inPlaceOf: givenText, value }))
    const answer = await write(() => saveSetting(key, draft, base), { refresh }).catch(async (problem) => {
      // The change may have been made and only its answer lost.
      if (!(problem instanceof SudoCancelledError)) show(await readAgain())
      throw problem
    })
    const now = await readAgain()
    show(now ?? (isHeld(answer) ? undefined : draft))
    const hasChanged = now !== undefined && textOf(now) !== baseText
    if (isHeld(answer) && !hasChanged && !RETURNS_WHEN_HELD.has(key)) throw WAITS
  }

  const reset = useCallback(() => {
    resetEdits()
    setError(null)
  }, [resetEdits, setError])

  const isContested = !busy && Object.keys(overtaken).length > 0
  return {
    draft,
    setDraft: (next) => update(toLeaves(next, base)),
    dirty,
    busy,
    // Of a failure that has stored everything after all, nothing is said.
    error: dirty ? (error ?? (isContested ? t('errors.CHANGED_TOO') : null)) : null,
    save: () =>
      submit(() =>
        saveEdits(store).catch((problem) => {
          if (problem !== WAITS) throw problem
        }),
      ),
    reset,
  } satisfies SettingDraft<Key>
}
