/*
 * Shows permissions as searchable, grouped rows and reports each edit as a complete new mask or
 * pair of masks. The search text is the only state kept here; the masks come in through props and
 * go out through `onChange`, so a caller that does not pass the new value back sees no change.
 * `mode` decides between a switch per permission, for roles, and a choice of three states, for
 * overwrites. Both row edits and clearing touch only the bits they are meant for, so bits without
 * a row survive.
 */
import {
  PERMISSION_GROUP_LABELS,
  PERMISSION_GROUP_ORDER,
  PERMISSION_INFO,
  type PermissionInfo,
} from '@kelva/contract/permissionInfo'
import {
  hasPermission,
  overwriteState,
  PERMISSION_FLAGS,
  PERMISSION_NAMES,
  type PermissionName,
  permissionMask,
  type ResolvedOverwrite,
  setOverwriteState,
} from '@kelva/contract/permissions'
import { Button, Icon, Input, Switch, TriState } from '@kelva/ui'
import { useId, useState } from 'react'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { SettingRow } from '../../../shell/settingsKit'
import { overwritableFlags } from './overwritableFlags'
import { useFoundPermissions } from './useFoundPermissions'
import './permissions.css'

type Overwrite = Pick<ResolvedOverwrite, 'allow' | 'deny'>

/**
 * `mode` tells the two shapes apart, so checking it also gives TypeScript the right types for the
 * masks and for `onChange`.
 */
interface RoleMode {
  mode: 'role'
  value: bigint
  onChange: (value: bigint) => void
}

interface OverwriteMode extends Overwrite {
  mode: 'overwrite'
  onChange: (value: Overwrite) => void
}

export type PermissionEditorProps = (RoleMode | OverwriteMode) & {
  /** The offered permissions, in their order; by default everything that can be set here. */
  names?: readonly PermissionName[]
  /** Whether the user may change a permission. */
  canEdit?: (name: PermissionName) => boolean
  disabled?: boolean
  /** Says why single permissions are locked. */
  lockedHint?: string
}

/**
 * Categories accept every permission that an overwrite can set, which makes their list the widest
 * default. Callers that edit a narrower channel type pass `names`.
 */
const OFFERED = { role: PERMISSION_NAMES, overwrite: overwritableFlags('CATEGORY') }

/** Edits what a role grants, or what a channel allows and denies somebody. The caller keeps the masks. */
export function PermissionEditor(props: PermissionEditorProps) {
  const { names = OFFERED[props.mode], canEdit, disabled = false, lockedHint } = props
  const { t } = useI18nNamespace('community')
  const language = useLanguage()
  const [search, setSearch] = useState('')
  // Without `canEdit` nothing is locked singly: the call gives undefined, and only an explicit
  // false locks. `disabled` locks every row.
  const isLocked = (name: PermissionName) => disabled || canEdit?.(name) === false

  // The hook runs once per render and returns the test that `filter` applies to each name. An
  // empty search matches everything.
  const found = names.filter(useFoundPermissions(search))

  /** Hidden search results are cleared too. */
  function clear() {
    // Built from `names` rather than `found`, and without the locked ones, which keep their bits.
    const flags = permissionMask(...names.filter((name) => !isLocked(name)))
    // The complement keeps every other bit: a value of 7 with flags 5 becomes 2. For an overwrite,
    // `inherit` takes the flags out of both masks.
    if (props.mode === 'role') props.onChange(props.value & ~flags)
    else props.onChange(setOverwriteState({ allow: props.allow, deny: props.deny }, flags, 'inherit'))
  }

  return (
    <div className="perm-editor">
      <div className="perm-tools">
        <Input
          size="sm"
          icon="search"
          type="search"
          aria-label={t('permissions.search')}
          placeholder={t('permissions.search')}
          autoComplete="off"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
        <Button size="sm" variant="ghost" icon="refresh" disabled={disabled} onClick={clear}>
          {t('permissions.clear')}
        </Button>
      </div>
      {found.length === 0 && <p className="qv-t-sm qv-c-3 perm-none">{t('permissions.noResults')}</p>}
      {PERMISSION_GROUP_ORDER.map((group) => {
        // Groups follow their fixed order, and the members of a group keep the order of `names`. A
        // group with no match is left out along with its heading.
        const members = found.filter((name) => PERMISSION_INFO[name].group === group)
        const title = PERMISSION_GROUP_LABELS[group][language]
        return (
          members.length > 0 && (
            <section key={group} aria-label={title} className="perm-group">
              <h3 className="qv-t-micro qv-c-3">{title}</h3>
              {members.map((name) => (
                <PermissionRow
                  key={name}
                  info={PERMISSION_INFO[name]}
                  flag={PERMISSION_FLAGS[name]}
                  isLocked={isLocked(name)}
                  hint={disabled ? undefined : lockedHint}
                  masks={props}
                />
              ))}
            </section>
          )
        )
      })}
    </div>
  )
}

interface PermissionRowProps {
  info: PermissionInfo
  flag: bigint
  isLocked: boolean
  /**
   * Absent when the whole editor is disabled, since it explains why single permissions are locked.
   */
  hint?: string
  /**
   * The editor's whole props are passed in, so the row can read the current masks and call the
   * matching `onChange`.
   */
  masks: RoleMode | OverwriteMode
}

/**
 * An overwrite edit copies `allow` and `deny` into a new object, because `masks` also carries the
 * editor's other props. A switch sets its bit with OR and clears it with the complement. Only the
 * switch gets an id for the row's label to refer to; the three-state control is named by its own
 * `label`.
 */
function PermissionRow({ info, flag, isLocked, hint, masks }: PermissionRowProps) {
  const { t } = useI18nNamespace('community')
  const { label, description } = info[useLanguage()]
  // Unique per row, so the description's id that is derived from it does not clash between
  // permissions.
  const id = useId()
  const warning = t('permissions.dangerous')
  return (
    <SettingRow
      label={
        <span className="perm-label">
          {label}
          {info.dangerous && (
            <span role="img" aria-label={warning} title={warning} className="perm-danger">
              <Icon name="warning" size={14} />
            </span>
          )}
        </span>
      }
      description={<span id={`${id}-text`}>{isLocked && hint ? `${description} ${hint}` : description}</span>}
      controlId={masks.mode === 'role' ? id : undefined}
      control={
        masks.mode === 'role' ? (
          <Switch
            id={id}
            label={label}
            aria-describedby={`${id}-text`}
            disabled={isLocked}
            checked={hasPermission(masks.value, flag)}
            onCheckedChange={(isOn) => masks.onChange(isOn ? masks.value | flag : masks.value & ~flag)}
          />
        ) : (
          <TriState
            label={label}
            disabled={isLocked}
            value={overwriteState(masks, flag)}
            onValueChange={(state) =>
              masks.onChange(setOverwriteState({ allow: masks.allow, deny: masks.deny }, flag, state))
            }
          />
        )
      }
    />
  )
}
