/*
 * Lays out the form for a new or a stored rule and leaves the state to `useRuleEditor`. The form
 * blocks share one draft, one `update` function and one source of error texts, and the tester
 * reads the same draft, so it judges settings that are not saved yet. Saving starts from the
 * form's submit event or from the unsaved bar, and both lead to the same `save`. Leaving is first
 * checked against unsaved edits.
 */
import { AUTOMOD_LIMITS, type AutoModRule } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Button, Input, useClosedByBack } from '@kelva/ui'
import { type FormEvent, useEffect, useId, useRef } from 'react'
import { UnsavedBar } from '../../../shell/parts/UnsavedBar'
import { blockIfDirty, useDirtyFlag } from '../../../shell/parts/unsaved'
import { SwitchRow } from '../../../shell/settingsKit'
import { useSafetyI18n } from '../safety/texts'
import { ActionsBlock } from './ActionsBlock'
import { AutoModTester } from './AutoModTester'
import { ConfigurationBlock } from './ConfigurationBlock'
import { ExemptionsBlock } from './ExemptionsBlock'
import { autoModFieldId } from './fields'
import { TriggerBlock } from './TriggerBlock'
import { useRuleEditor } from './useRuleEditor'
import './rules.css'

interface AutoModRuleEditorProps {
  communityId: Snowflake
  /** The stored rule in its present state; null for a new rule. */
  rule: AutoModRule | null
  /** Called with the id of the edited rule; without one when a new rule was discarded. */
  onClose: (ruleId?: Snowflake) => void
}

/** The form of one rule, with the tester beside it. */
export function AutoModRuleEditor({ communityId, rule, onClose }: AutoModRuleEditorProps) {
  const { t } = useSafetyI18n()
  const titleId = useId()
  const heading = useRef<HTMLHeadingElement>(null)
  // Takes `onClose` too, because a successful creation closes the editor with the id of the new
  // rule.
  const editor = useRuleEditor(communityId, rule, onClose)
  const { draft, update, errorOf, dirty, isSaving, save } = editor
  const fields = { draft, update, errorOf }
  // Not tied to an input: this message appears at the foot of the form.
  const formError = errorOf('form')
  // Reports unsaved edits to the shared flag, which `blockIfDirty` consults when the user wants to
  // leave.
  useDirtyFlag(dirty)
  // `onClose` runs only if `blockIfDirty` returns something falsy; otherwise the editor stays open
  // with its draft. For a new rule the id is undefined.
  const goBack = () => void (blockIfDirty() || onClose(rule?.id))
  useClosedByBack(true, goBack)
  // Runs once, on mounting, so that keyboard and screen reader users start at the title. Later
  // renders must not pull the focus out of a field. The heading can take it because of its
  // `tabIndex` of -1.
  useEffect(() => heading.current?.focus(), [])

  function submit(event: FormEvent) {
    // Without this the browser would send the form itself and load the page anew, losing the
    // draft.
    event.preventDefault()
    save()
  }

  // `noValidate` turns the browser's own checks off, so even an empty required name reaches
  // `save`, and the message comes from `errorOf`. The bar stands outside the form and so has to
  // call `save` directly.
  return (
    <>
      <Button size="sm" variant="ghost" icon="back" className="mod-editor-back" onClick={goBack}>
        {t('editor.back')}
      </Button>
      <h2 ref={heading} id={titleId} tabIndex={-1} className="qv-t-h2 mod-editor-title">
        {rule ? t('editor.editTitle', { name: rule.name }) : t('editor.createTitle')}
      </h2>
      <div className="mod-editor">
        <div className="mod-editor-columns">
          <form aria-labelledby={titleId} noValidate onSubmit={submit}>
            {/* A new rule closes the editor, so text typed while it is being created would be lost. */}
            <fieldset className="mod-editor-form" disabled={!rule && isSaving}>
              <div id={autoModFieldId('name')}>
                <Input
                  label={t('editor.name')}
                  required
                  maxLength={AUTOMOD_LIMITS.nameLength}
                  autoComplete="off"
                  value={draft.name}
                  onChange={(event) => update({ name: event.target.value })}
                  error={errorOf('name')}
                />
              </div>
              <TriggerBlock {...fields} isStored={rule !== null} />
              <ConfigurationBlock {...fields} />
              <ActionsBlock
                {...fields}
                communityId={communityId}
                isCustomTimeout={editor.isCustomTimeout}
                onCustomTimeout={editor.setIsCustomTimeout}
              />
              <ExemptionsBlock {...fields} communityId={communityId} />
              <SwitchRow
                label={t('editor.enabled')}
                description={t('editor.enabledHelp')}
                checked={draft.enabled}
                onChange={(enabled) => update({ enabled })}
              />
              {formError && (
                <p id={autoModFieldId('form')} role="alert" className="mod-error">
                  {formError}
                </p>
              )}
              {/* Without a submit button, browsers ignore Enter. */}
              <button type="submit" hidden />
            </fieldset>
          </form>
          <aside>
            <AutoModTester communityId={communityId} draft={draft} />
          </aside>
        </div>
      </div>
      <UnsavedBar
        visible={dirty}
        onReset={editor.discard}
        onSave={save}
        saving={isSaving}
        isOvertaken={editor.isOvertaken}
        error={editor.problem}
      />
    </>
  )
}
