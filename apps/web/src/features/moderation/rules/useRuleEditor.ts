import type { AutoModRule } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useMemo, useRef, useState } from 'react'
import { ApiError } from '../../../core/server/api'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useDraft } from '../../../shell/parts/draft'
import { mergeLists } from '../../../shell/parts/edits'
import { dropRefusedEntries, leadToRefusedEntry, useHasRefusedEntry } from '../../../shell/parts/refusedEntries'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useSafetyI18n } from '../safety/texts'
import { createAutoModRule, updateAutoModRule } from './api'
import { focusRuleField } from './fields'
import { newRuleDraft, type RuleDraft, ruleDraftFromRule } from './ruleDraft'
import {
  mapServerRuleErrors,
  REQUIRED_CODES,
  RULE_FIELD_ORDER,
  type RuleErrors,
  type RuleField,
  ruleErrorText,
  validateNewRule,
  validateRuleChanges,
} from './ruleErrors'

/** Lists that two managers may extend at the same time. */
const MERGES = {
  keywords: mergeLists<string>,
  regexes: mergeLists<string>,
  allowList: mergeLists<string>,
  domains: mergeLists<string>,
  exemptRoles: mergeLists<Snowflake>,
  exemptChannels: mergeLists<Snowflake>,
}

const firstOf = (errors: RuleErrors) => RULE_FIELD_ORDER.find((field) => errors[field])

/** The edits of one rule, their errors, and saving them. `onCreated` is called with the id of a new rule. */
export function useRuleEditor(communityId: Snowflake, rule: AutoModRule | null, onCreated: (id: Snowflake) => void) {
  const { t } = useSafetyI18n()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const [blank] = useState(() => newRuleDraft('KEYWORD', t('triggers.KEYWORD.defaultName')))
  const base = useMemo(() => (rule ? ruleDraftFromRule(rule) : blank), [rule, blank])
  const { value, dirty, isOvertaken, update, reset, save: saveDraft } = useDraft<RuleDraft>(base, rule?.id, MERGES)
  const hasRefusedEntry = useHasRefusedEntry()
  const draft = value ?? base
  const { isSending, error, setError, submit } = useSubmission(useApiErrorText())
  const [isAttempted, setIsAttempted] = useState(false)
  const [isCustomTimeout, setIsCustomTimeout] = useState(false)
  /** The errors in the server's answer, and the refused draft as text. */
  const [refusal, setRefusal] = useState<{ written: string; errors: RuleErrors } | null>(null)
  const goOnAt = useFocusWhenIdle(isSending)
  const written = JSON.stringify(draft)
  const latest = useRef(written)
  useEffect(() => {
    latest.current = written
  })

  const created = useMemo(() => (rule ? null : validateNewRule(draft)), [rule, draft])
  const changed = useMemo(() => (rule ? validateRuleChanges(base, draft) : null), [rule, base, draft])
  const found = (created ?? changed!).errors
  const isRefused = refusal?.written === written
  const errors: RuleErrors = {
    ...Object.fromEntries(Object.entries(found).filter(([, { code }]) => isAttempted || !REQUIRED_CODES.has(code))),
    ...(isRefused && refusal.errors),
  }

  function settleState() {
    setIsAttempted(false)
    setIsCustomTimeout(false)
  }

  async function send() {
    const focused = document.activeElement
    try {
      if (created) {
        const { id } = await createAutoModRule(queryClient, communityId, created.body)
        reset()
        toast({ id: 'automod-saved', tone: 'success', title: t('automod.created') })
        onCreated(id)
      } else if (changed && rule) {
        await saveDraft(async () => {
          if (Object.keys(changed.body).length === 0) return
          await updateAutoModRule(queryClient, communityId, rule.id, changed.body)
        })
        settleState()
        toast({ id: 'automod-saved', tone: 'success', title: t('automod.saved') })
      }
    } catch (reason) {
      // A user who has typed on sees the failure, but keeps the focus where it is.
      const isCurrent = latest.current === written
      const named = isCurrent && reason instanceof ApiError ? mapServerRuleErrors(reason, draft) : {}
      setRefusal({ written: latest.current, errors: named })
      goOnAt(firstOf(named) ?? focused)
      throw reason
    }
  }

  async function save() {
    if (isSending) return
    setIsAttempted(true)
    const first = firstOf(found)
    goOnAt(first ?? null)
    if (first || leadToRefusedEntry()) return
    setRefusal(null)
    await submit(send)
  }

  return {
    draft,
    update,
    isOvertaken,
    dirty: dirty || hasRefusedEntry,
    isSaving: isSending,
    isCustomTimeout,
    setIsCustomTimeout,
    save: () => void save(),
    discard() {
      reset()
      dropRefusedEntries()
      settleState()
      setRefusal(null)
      setError(null)
    },
    errorOf(field: RuleField) {
      const shown = errors[field]
      return shown && ruleErrorText(t, shown)
    },
    /** For the bar: that fields are marked, or why the server refused. */
    problem:
      isAttempted && (hasRefusedEntry || Object.keys(errors).length > 0)
        ? t('editor.fixErrors')
        : isRefused
          ? error
          : null,
  }
}

/** Returns a function that sets the focus once the errors are marked and the form is enabled again. */
function useFocusWhenIdle(isBusy: boolean): (place: RuleField | Element | null) => void {
  const [target, setTarget] = useState<{ place: RuleField | Element | null }>({ place: null })
  useEffect(() => {
    const { place } = target
    if (isBusy || !place) return
    if (typeof place === 'string') focusRuleField(place)
    else if (document.activeElement === document.body) (place as HTMLElement).focus()
  }, [target, isBusy])
  return (place) => setTarget({ place })
}
