/*
 * Edits the permission overwrites of a channel for roles and single members. The edits live in one
 * draft: the target list and the permission editor both write to it through the same edit
 * function, and SaveOverwrites sends or discards it. What may be changed comes from
 * useOverwriteRights, which also feeds the draft. CategorySync sits above and is disabled while
 * the draft is dirty.
 */
import { Badge, Banner, useToast } from '@kelva/ui'
import { useMemo, useState } from 'react'
import { useMissingMembers } from '../../../core/people/useMissingMembers'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { CommunityUnsavedBar } from '../../../shell/CommunityUnsavedBar'
import { useDirtyFlag } from '../../../shell/parts/unsaved'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useShaking } from '../../../shell/parts/useUnsavedGuard'
import { useCommunityRolesByPosition } from '../channels'
import { overwritableFlags } from '../permissions/overwritableFlags'
import { PermissionEditor } from '../permissions/PermissionEditor'
import { CategorySync } from './CategorySync'
import { LockOutDialog, locksUserOut } from './lockOut'
import { OverwriteTargets } from './OverwriteTargets'
import type { ChannelSectionProps } from './sections'
import { useOverwriteEdits } from './useOverwriteEdits'
import { useOverwriteRights } from './useOverwriteRights'
import { useTargetName } from './useTargetName'
import '../roles/roles.css'
import './channelSettings.css'

/** The permissions in a channel that differ from the roles' own: for @everyone, single roles, single members. */
export function ChannelOverwritesEditor({ communityId, channel }: ChannelSectionProps) {
  const { t } = useI18nNamespace('community')
  const rights = useOverwriteRights(communityId, channel.id)
  const draft = useOverwriteEdits(channel, rights.canSet)
  const { current, edit } = draft
  const roles = useCommunityRolesByPosition(communityId)
  // Members who already have an overwrite in the stored channel. Memoized so that the hook below
  // gets a new array only when the overwrites change.
  const memberIds = useMemo(
    () => channel.overwrites.filter(({ type }) => type === 'MEMBER').map(({ id }) => id),
    [channel.overwrites],
  )
  useMissingMembers(communityId, memberIds)

  // Starts with the community's own id, which is also the target that the selection falls back to.
  const [chosenId, setChosenId] = useState(communityId)
  // A role may be deleted while it is on the screen.
  const isKnown = useGatewayStore((state) => chosenId in state.roles || chosenId in (state.members[communityId] ?? {}))
  // A target stays selected while the store knows it or the draft has an overwrite for it.
  // Otherwise the community's id takes over for display, but chosenId is left alone, so the choice
  // returns if the target becomes known again.
  const selectedId = isKnown || current.has(chosenId) ? chosenId : communityId
  const role = roles.find(({ id }) => id === selectedId)
  // A target without an overwrite gets empty masks, meaning that nothing is allowed or denied for
  // it yet. Nothing is added to the draft until the editor reports a change. The type is inferred
  // here: an id that is not among the roles counts as a member.
  const selected = current.get(selectedId) ?? { type: role ? 'ROLE' : 'MEMBER', allow: 0n, deny: 0n }
  const name = useTargetName(communityId, selectedId)
  // Only roles can be locked this way. For a member, role is undefined and the editor stays
  // enabled, limited by canSet alone.
  const isLocked = role !== undefined && !rights.canEditRole(role)
  return (
    <div className="chs-permissions">
      <CategorySync channel={channel} isDirty={draft.isDirty} />
      <div className="roles-frame">
        <div className="roles">
          <OverwriteTargets
            communityId={communityId}
            roles={roles}
            overwrites={current}
            selectedId={selectedId}
            canEditRole={rights.canEditRole}
            onSelect={setChosenId}
            onChange={edit}
          />
          <div className="role-editor">
            <header className="role-head chs-target">
              <h2 className="qv-t-h3">{name}</h2>
              <Badge>{t(selected.type === 'ROLE' ? 'channelSettings.role' : 'channelSettings.member')}</Badge>
            </header>
            {isLocked && (
              <Banner tone="warning" icon="lock">
                {t('channelSettings.locked')}
              </Banner>
            )}
            <PermissionEditor
              mode="overwrite"
              allow={selected.allow}
              deny={selected.deny}
              names={overwritableFlags(channel.type)}
              disabled={isLocked}
              canEdit={rights.canSet}
              lockedHint={t('channelSettings.cantGrant')}
              onChange={(masks) => edit(selectedId, { type: selected.type, ...masks })}
            />
          </div>
        </div>
      </div>
      <SaveOverwrites communityId={communityId} draft={draft} isAdmin={rights.isAdmin} />
    </div>
  )
}

interface SaveProps extends Pick<ChannelSectionProps, 'communityId'> {
  draft: ReturnType<typeof useOverwriteEdits>
  isAdmin: boolean
}

function SaveOverwrites({ communityId, draft, isAdmin }: SaveProps) {
  const { t } = useI18nNamespace('community')
  const { toast } = useToast()
  const { isSending, error, setError, submit } = useSubmission(useApiErrorText())
  // Whether the lock-out question is open.
  const [isAsking, setIsAsking] = useState(false)
  const { current, reset } = draft
  // A change that is undone while it is being saved has to be saved again.
  const isDirty = draft.isDirty || isSending
  useDirtyFlag(isDirty)
  const shaking = useShaking()

  // Runs either through submit or straight from the dialog. In the second case isSending is not
  // set by it, and a failure goes to the dialog and not to the bar.
  async function send() {
    await draft.save(communityId, isAdmin)
    toast({ id: 'cs-saved', tone: 'success', title: t('channelSettings.permsSaved') })
  }
  // The open question counts as well: a save confirmed in the dialog may clear the draft before
  // the dialog has closed, and returning null then would unmount it halfway. All hooks have to
  // stay above this line.
  if (!isDirty && !isAsking) return null
  return (
    <>
      <CommunityUnsavedBar
        shaking={shaking}
        saving={isSending}
        error={error}
        onReset={() => {
          // Discards the edits together with the error message of a failed attempt to save them.
          reset()
          setError(null)
        }}
        onSave={() => (locksUserOut(communityId, current) ? setIsAsking(true) : void submit(send))}
      />
      {isAsking && <LockOutDialog onConfirm={send} onClose={() => setIsAsking(false)} />}
    </>
  )
}
