/*
 * Shows the fields for a role's name, colour, switches and icon, with a preview in between. Values
 * come from the draft and edits go back to the caller, so nothing is stored or saved here. The
 * icon is the exception: its picture comes from the saved role and its change is handed in apart
 * from the draft.
 */
import type { RoleListEntry } from '@kelva/contract/communities'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Badge, Input } from '@kelva/ui'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { SwitchRow } from '../../../shell/settingsKit'
import { RoleColorField } from './RoleColorField'
import { RoleIconField } from './RoleIconField'
import { ROLE_NAME_LENGTH, type RoleDraft, type RoleProblem, storedRoleColor } from './roleDraft'
import type { RoleIconChange } from './useRoleIcon'

interface RoleDisplayTabProps {
  role: RoleListEntry
  draft: RoleDraft
  /**
   * Each control sends its own field alone, such as `{ hoist: true }`. The caller has to merge it
   * into the draft, or the other fields would be lost.
   */
  onChange: (edits: Partial<RoleDraft>) => void
  /**
   * One list for all fields. It is split below between the colour and the name.
   */
  problems: readonly RoleProblem[]
  disabled: boolean
  icon: RoleIconChange
}

/** How a role is shown in the community. */
export function RoleDisplayTab({ role, draft, onChange, problems, disabled, icon }: RoleDisplayTabProps) {
  const { t } = useCommunitySettingsI18n()
  // Only the first problem that is not about the colour is shown, and it appears under the name. A
  // new kind of RoleProblem would therefore show up there too, and needs a text under
  // `roles.errors`.
  const nameProblem = problems.find((problem) => problem !== 'colorInvalid')
  return (
    <>
      <Input
        label={t('roles.name')}
        required
        maxLength={ROLE_NAME_LENGTH}
        autoComplete="off"
        disabled={disabled}
        value={draft.name}
        onChange={(event) => onChange({ name: event.target.value })}
        error={nameProblem && t(`roles.errors.${nameProblem}`)}
      />
      <RoleColorField
        value={draft.color}
        onChange={(color) => onChange({ color })}
        isInvalid={problems.includes('colorInvalid')}
        disabled={disabled}
      />
      <RolePreview name={draft.name.trim() || t('roles.newRoleName')} color={storedRoleColor(draft.color)} />
      <SwitchRow
        label={t('roles.hoist')}
        description={t('roles.hoistHelp')}
        disabled={disabled}
        checked={draft.hoist}
        onChange={(hoist) => onChange({ hoist })}
      />
      <SwitchRow
        label={t('roles.mentionable')}
        description={t('roles.mentionableHelp')}
        disabled={disabled}
        checked={draft.mentionable}
        onChange={(mentionable) => onChange({ mentionable })}
      />
      <RoleIconField iconUrl={role.iconUrl} change={icon} disabled={disabled} />
    </>
  )
}

/**
 * Expects a name that is ready to show: the caller trims it and puts in the text for a new role
 * when nothing is left. The colour is null when the draft's colour cannot be read, and the badge
 * and the mention both accept that.
 */
function RolePreview({ name, color }: { name: string; color: string | null }) {
  const { t } = useCommunitySettingsI18n()
  return (
    <div role="group" aria-label={t('roles.preview')} className="role-field">
      <div className="qv-t-label">{t('roles.preview')}</div>
      <div className="role-preview">
        <Badge tone="role" role={color}>
          {name}
        </Badge>
        <span className="qv-t-label" style={{ color: roleColorVar(color) }}>{`@${name}`}</span>
      </div>
    </div>
  )
}
