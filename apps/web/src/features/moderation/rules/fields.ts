import type { RuleDraft } from './ruleDraft'
import type { RuleField } from './ruleErrors'

/** The props of every part of the rule editor. */
export interface RuleFieldsProps {
  draft: RuleDraft
  update: (edits: Partial<RuleDraft>) => void
  errorOf: (field: RuleField) => string | undefined
}

export const autoModFieldId = (field: RuleField) => `am-f-${field}`

const FIELDS = 'input, select, textarea'
const BUTTONS = 'button:not(:disabled, [aria-disabled="true"])'

/** Focuses the field with the error. */
export function focusRuleField(field: RuleField): void {
  const box = document.getElementById(autoModFieldId(field))
  const control = box?.querySelector<HTMLElement>(FIELDS) ?? box?.querySelector<HTMLElement>(BUTTONS)
  control?.focus()
}
