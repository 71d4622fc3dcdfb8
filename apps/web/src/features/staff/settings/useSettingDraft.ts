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
  /** Takes the complete value; copy the draft and change a field. */
  setDraft: (value: SettingValues[Key]) => void
  dirty: boolean
  busy: boolean
  error: string | null
  save: () => Promise<void>
  reset: () => void
}

/** Returns the same text for equal values, whatever the order of their fields. */
const textOf = (value: unknown) => hashKey([value])

/** When a change of these waits for a second person, the draft is reset: until then the stored value applies. */
const RETURNS_WHEN_HELD: ReadonlySet<SettingKey> = new Set(['signupAge', 'deviceVerification'])

const MERGES = Object.fromEntries(
  Object.entries(SETTING_DEFAULTS).map(([key, value]) => [key, listMerges(toLeaves(value))]),
) as Record<SettingKey, Merges<Leaves>>

/** The request succeeded, but nothing is stored yet. */
const WAITS = new Error('waits for a second person')

/**
 * Editing a platform setting. Colleagues may change it meanwhile: their values appear at once, and a user who has
 * changed the same field is told before the save overwrites it.
 */
export function useSettingDraft<Key extends SettingKey>(key: Key, stored: StaffSetting<Key> | undefined) {
  type Value = SettingValues[Key]
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const queryClient = useQueryClient()
  const { isSending: busy, error, setError, submit } = useStaffSubmission()

  const given = valueInForce(stored, key)
  const givenText = textOf(given)
  /** The value read after a save, until the page passes it as `stored`. */
  const [known, setKnown] = useState<{ inPlaceOf: string; value: Value } | null>(null)
  if (known && known.inPlaceOf !== givenText) setKnown(null)
  const base = known?.inPlaceOf === givenText ? known.value : given
  const baseText = textOf(base)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every request returns a new object, mostly equal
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

  /** The newest stored value, which all cards get too; undefined if it cannot be read. */
  async function readAgain() {
    const keys = [staffQueryKeys.settings, staffQueryKeys.automod]
    await Promise.all(keys.map((queryKey) => queryClient.invalidateQueries({ queryKey })))
    const isRead = queryClient.getQueryState(staffQueryKeys.settings)?.isInvalidated === false
    return isRead ? storedSetting(queryClient.getQueryData(staffQueryKeys.settings), key)?.value : undefined
  }

  async function store() {
    const refresh = key === 'economy' ? [staffQueryKeys.economy] : []
    // Rendered at once: after a lost answer, the comparison with this value decides whether anything is left to save.
    const show = (value: Value | undefined) => value && flushSync(() => setKnown({ inPlaceOf: givenText, value }))
    const answer = await write(() => saveSetting(key, draft, base), { refresh }).catch(async (problem) => {
      // The change may have succeeded, and only its answer was lost.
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
    // If everything was stored in spite of an error, the error is not shown.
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
