/*
 * Edits a draft of the invite settings and hands it over whole when the user generates a link. The
 * two selects and the switch each merge one field into the draft through edit, and the parent
 * learns nothing until onGenerate is called. Cancelling calls onClose without passing the draft
 * on.
 */
import { INVITE_EXPIRY_OPTIONS, INVITE_MAX_USES_OPTIONS } from '@kelva/contract/limits'
import { Button, SelectField, Switch } from '@kelva/ui'
import { useId, useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import type { InviteSettings } from './inviteRules'

/** The panel opens at the end of the dialog, mostly out of view. */
const showWhole = (panel: HTMLElement | null) => panel?.scrollIntoView({ block: 'nearest' })

interface InviteSettingsPanelProps {
  id: string
  settings: InviteSettings
  isGenerating: boolean
  onClose: () => void
  onGenerate: (settings: InviteSettings) => void
}

/** The settings of the next link. They take effect only when it is created. */
export function InviteSettingsPanel({ id, settings, isGenerating, onClose, onGenerate }: InviteSettingsPanelProps) {
  const { t } = useI18nNamespace('community')
  // Ties the help text to the switch, so that screen readers read it as the description of the
  // control.
  const helpId = useId()
  // The settings are copied only when the panel mounts. A later change of the prop does not reach
  // the draft, and unmounting the panel discards what was edited.
  const [edited, setEdited] = useState(settings)
  // Merges into the latest draft, so each control names only its own field: from a week, 0 uses
  // and not temporary, a change of maxUses to 5 keeps the other two. The selects deliver strings,
  // which are turned into numbers before they get here, as the settings are compared strictly
  // elsewhere.
  const edit = (changes: Partial<InviteSettings>) => setEdited((now) => ({ ...now, ...changes }))
  return (
    <div id={id} ref={showWhole} className="cinv-settings">
      <div className="cinv-settings-fields">
        <SelectField
          label={t('invite.expireAfter')}
          value={edited.maxAgeSec}
          onChange={(event) => edit({ maxAgeSec: Number(event.target.value) })}
        >
          {INVITE_EXPIRY_OPTIONS.map((seconds) => (
            <option key={seconds} value={seconds}>
              {t(`invite.age.${seconds}`)}
            </option>
          ))}
        </SelectField>
        <SelectField
          label={t('invite.maxUses')}
          value={edited.maxUses}
          onChange={(event) => edit({ maxUses: Number(event.target.value) })}
        >
          {INVITE_MAX_USES_OPTIONS.map((count) => (
            <option key={count} value={count}>
              {count === 0 ? t('invite.unlimited') : t('invite.uses', { count })}
            </option>
          ))}
        </SelectField>
      </div>
      <div className="cinv-temporary">
        <span>
          <span className="qv-t-label">{t('invite.temporary')}</span>
          <span id={helpId} className="qv-t-caption qv-c-3">
            {t('invite.temporaryHelp')}
          </span>
        </span>
        <Switch
          checked={edited.temporary}
          label={t('invite.temporary')}
          aria-describedby={helpId}
          onCheckedChange={(temporary) => edit({ temporary })}
        />
      </div>
      <div className="cinv-settings-foot">
        <Button size="sm" variant="ghost" onClick={onClose}>
          {t('actions.cancel')}
        </Button>
        <Button size="sm" loading={isGenerating} onClick={() => onGenerate(edited)}>
          {t('invite.generate')}
        </Button>
      </div>
    </div>
  )
}
