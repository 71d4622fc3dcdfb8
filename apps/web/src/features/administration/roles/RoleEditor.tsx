/*
 * Edits one role through a draft that the caller holds. The tabs change the draft, roleProblems
 * checks it against the saved role, and useSaveRole works out what differs and supplies the bar
 * that saves or discards it. The head and the notice stand above the tabs: the head can preview or
 * delete the role, and the notice explains a limit. Deleting and previewing act at once and do not
 * go through the draft.
 */
import type { RoleListEntry } from '@kelva/contract/communities'
import { canGrantPermissions, PERMISSION_FLAGS } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Banner, Button, Tabs, useToast } from '@kelva/ui'
import { useId, useState } from 'react'
import { useNavigate } from 'react-router'
import { startRolePreview } from '../../../core/communities/rolePreview'
import { useCommunityPermissions, useIsCommunityOwner } from '../../../core/realtime/permissions'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import type { Draft } from '../../../shell/parts/draft'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { UnsavedBar } from '../../../shell/parts/UnsavedBar'
import { blockIfDirty, useDirtyFlag } from '../../../shell/parts/unsaved'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { PermissionEditor } from '../permissions/PermissionEditor'
import { deleteRole, patchRole } from './api'
import { RoleDisplayTab } from './RoleDisplayTab'
import { RoleMembersTab } from './RoleMembersTab'
import { buildRolePatch, type RoleDraft, roleProblems, storedRoleColor } from './roleDraft'
import { useRoleIcon } from './useRoleIcon'
import './roles.css'

/**
 * Requires `value` to be a whole RoleDraft, so the editor has no case for a draft that is still
 * missing.
 */
export type RoleEdits = Draft<RoleDraft> & { value: RoleDraft }

interface RoleEditorProps {
  communityId: Snowflake
  role: RoleListEntry
  /** The user outranks it, and may manage roles. */
  isBelowUser: boolean
  draft: RoleEdits
}

type TabId = 'appearance' | 'permissions' | 'members'

/** One role: how it looks and what it allows. */
export function RoleEditor({ communityId, role, isBelowUser, draft }: RoleEditorProps) {
  const { t } = useCommunitySettingsI18n()
  const idPrefix = useId()
  // Everyone belongs to this role and its look is not edited here, so only its permissions are
  // offered.
  const tabs: TabId[] = role.isEveryone ? ['permissions'] : ['appearance', 'permissions', 'members']
  // The starting tab is read at mount alone. Another role needs a fresh mount, for instance
  // through a key, or the old tab would stay open even if the new role does not have it.
  const [tab, setTab] = useState(tabs[0]!)
  const { value, update } = draft
  // A managed role stays locked even for users who outrank it. This one flag also governs the
  // members tab and, together with isEveryone, whether the role can be deleted.
  const editable = isBelowUser && !role.managed
  // Computed at each render, so saving becomes possible as soon as the last problem is gone.
  const problems = roleProblems(role, value)
  const saving = useSaveRole(communityId, role, draft)
  // Kept here, so that an upload continues when another tab is opened.
  const icon = useRoleIcon(communityId, role)

  // The rights of the user who is editing, not those of the role. A single permission can stay
  // locked in an editable role when canGrantPermissions does not allow it.
  const perms = useCommunityPermissions(communityId)
  const isOwner = useIsCommunityOwner(communityId)
  return (
    <div className="role-editor">
      <RoleHead communityId={communityId} role={role} color={value.color} canDelete={editable && !role.isEveryone} />
      <RoleNotice role={role} editable={editable} />
      <Tabs
        variant="underline"
        label={t('roles.tabsLabel')}
        idPrefix={idPrefix}
        items={tabs.map((id) => ({
          value: id,
          label: t(`roles.tabs.${id}`),
          count: id === 'members' ? role.memberCount : undefined,
          quietCount: true,
        }))}
        value={tab}
        onValueChange={setTab}
      />
      <div
        role="tabpanel"
        id={`${idPrefix}-panel-${tab}`}
        aria-labelledby={`${idPrefix}-tab-${tab}`}
        className="cs-block role-panel"
      >
        {tab === 'appearance' && (
          <RoleDisplayTab
            role={role}
            draft={value}
            onChange={update}
            problems={problems}
            disabled={!editable}
            icon={icon}
          />
        )}
        {tab === 'permissions' && (
          <PermissionEditor
            mode="role"
            value={value.permissions}
            onChange={(permissions) => update({ permissions })}
            disabled={!editable}
            canEdit={(name) => canGrantPermissions(perms, PERMISSION_FLAGS[name], isOwner)}
            lockedHint={t('roles.permLocked')}
          />
        )}
        {tab === 'members' && <RoleMembersTab communityId={communityId} role={role} editable={editable} />}
      </div>
      <UnsavedBar {...saving} canSave={problems.length === 0} />
    </div>
  )
}

/**
 * Returns the props of the UnsavedBar. Whether there is something to save is not stored but read
 * from the patch: once it has no keys and nothing is being sent, the bar is hidden.
 */
function useSaveRole(communityId: Snowflake, role: RoleListEntry, { value, isOvertaken, save, reset }: RoleEdits) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const { isSending, error, setError, submit } = useSubmission(useApiErrorText())
  // Built anew at each render from the role as it is now known. Saving sends the body of the
  // render in which the button was pressed, and later edits belong to the next one.
  const body = buildRolePatch(role, value)
  // A change that is undone while it is being saved has to be saved again.
  const isDirty = Object.keys(body).length > 0 || isSending
  // Has to be told of each change, since viewAsRole below asks the same module through
  // blockIfDirty before it leaves the page.
  useDirtyFlag(isDirty)
  return {
    visible: isDirty,
    saving: isSending,
    isOvertaken,
    error,
    onSave: () =>
      submit(async () => {
        // Awaited, so that the success message appears only once the request has gone through. A
        // failure skips it and rejects the function given to `submit`.
        await save(() => patchRole(communityId, role, body))
        toast({ id: 'cs-saved', tone: 'success', title: t('unsaved.saved') })
      }),
    // The error belongs to the edits that are being discarded and would otherwise outlive them.
    onReset: () => {
      reset()
      setError(null)
    },
  }
}

interface RoleHeadProps {
  communityId: Snowflake
  role: RoleListEntry
  /** The role as it is being edited. */
  color: string
  canDelete: boolean
}

/**
 * The title shows the saved name, while the dot follows the colour in the draft. While editing,
 * the dot therefore changes at once and the title only when the role itself does.
 */
function RoleHead({ communityId, role, color, canDelete }: RoleHeadProps) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const navigate = useNavigate()
  const [isDeleting, setIsDeleting] = useState(false)
  const { id, name, isEveryone, memberCount } = role

  function viewAsRole() {
    // Comes first, so that with unsaved changes neither the preview starts nor the page changes.
    if (blockIfDirty()) return
    startRolePreview(communityId, isEveryone ? [] : [id])
    void navigate(`/c/${communityId}`)
  }

  return (
    <header className="role-head">
      <span
        className="role-dot role-dot--large"
        style={{ background: roleColorVar(isEveryone ? null : storedRoleColor(color), 'var(--role-slate)') }}
      />
      <h2 className="qv-t-h3">{t('roles.editTitle', { name: isEveryone ? '@everyone' : name })}</h2>
      <div className="role-actions">
        <Button size="sm" variant="secondary" icon="eye" onClick={viewAsRole}>
          {t('roles.viewAs')}
        </Button>
        {canDelete && (
          <Button size="sm" variant="danger-ghost" icon="delete" onClick={() => setIsDeleting(true)}>
            {t('roles.delete')}
          </Button>
        )}
      </div>
      {isDeleting && (
        <AsyncConfirmDialog
          destructive
          title={t('roles.deleteTitle', { name })}
          description={t('roles.deleteDescription', { name, count: memberCount })}
          confirmLabel={t('roles.delete')}
          onClose={() => setIsDeleting(false)}
          onConfirm={async () => {
            // If this fails, the message is not shown and the error goes on to the dialog, which
            // was given this function.
            await deleteRole(communityId, id)
            toast({ tone: 'success', title: t('roles.deleted', { name }) })
          }}
        />
      )}
    </header>
  )
}

/** Why a role cannot be edited, or what is special about it. */
function RoleNotice({ role, editable }: { role: RoleListEntry; editable: boolean }) {
  const { t } = useCommunitySettingsI18n()
  // Has to come before the next check: a managed role is not editable either, and would get the
  // notice about rank instead.
  if (role.managed) return <Banner icon="bot">{t('roles.managed')}</Banner>
  // Managed roles are gone by now, so what is left is a role that the user may not manage.
  if (!editable) {
    return (
      <Banner tone="warning" icon="lock">
        {t('roles.aboveYou')}
      </Banner>
    )
  }
  return role.isEveryone && <Banner icon="members">{t('roles.everyoneHelp')}</Banner>
}
