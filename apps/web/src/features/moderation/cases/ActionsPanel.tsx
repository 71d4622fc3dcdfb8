import type { ModerationUserRecord } from '@kelva/contract/moderation'
import { PERMISSION_INFO } from '@kelva/contract/permissionInfo'
import type { Snowflake } from '@kelva/contract/records'
import { Button, Tooltip } from '@kelva/ui'
import type { IconName } from '@kelva/ui/icons'
import { useEffect, useId, useRef, useState } from 'react'
import { selectRealChannelPermissions, selectRealPermissions } from '../../../core/communities/rolePreview'
import { selfOutranksMember } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { checkModerationAction, type ModerationActionContext, type ModerationCheck } from '../actionRules'
import { ModerationPanel } from '../parts/ModerationPanel'
import { toModerationUser } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { runningTimeout } from './MemberCard'
import { type DialogAction, ModerationActionDialog } from './ModerationActionDialog'
import type { MessageReference } from './messageState'

const ACTION_ICONS: Record<DialogAction, IconName> = {
  WARN: 'warning',
  DELETE_MESSAGE: 'delete',
  TIMEOUT: 'clock',
  UNTIMEOUT: 'check',
  KICK: 'leave-call',
  BAN: 'block',
}
const MODERATION_ACTION_ORDER = Object.keys(ACTION_ICONS) as DialogAction[]
const MILD_ACTIONS: ReadonlySet<DialogAction> = new Set(['WARN', 'UNTIMEOUT'])

interface ActionsPanelProps {
  communityId: Snowflake
  record: ModerationUserRecord
  /** The reported message, if there is one. */
  message: MessageReference | null
  /** The open report that an action would close. */
  openReportId: Snowflake | null
  /** The page was opened for the actions, so they are scrolled into view and get the focus. */
  isWanted: boolean
}

/** The possible actions against somebody. Disabled ones show the reason. */
export function ActionsPanel({ communityId, record, message, openReportId, isWanted }: ActionsPanelProps) {
  const { t } = useModerationI18n()
  const [chosen, setChosen] = useState<DialogAction | null>(null)
  const context = useActionContext(communityId, record, message)
  const buttons = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!isWanted) return
    buttons.current?.scrollIntoView({ block: 'center' })
    buttons.current?.querySelector<HTMLElement>('button:not([aria-disabled="true"])')?.focus()
  }, [isWanted])

  const offered = MODERATION_ACTION_ORDER.filter(
    (action) =>
      (action !== 'DELETE_MESSAGE' || message !== null) && (action !== 'UNTIMEOUT' || runningTimeout(record) !== null),
  )
  const { user, member } = record
  return (
    <ModerationPanel id="mod-actions" title={t('case.actionsTitle')}>
      <div ref={buttons} className="mod-buttons">
        {offered.map((action) => (
          <ActionButton
            key={action}
            action={action}
            check={checkModerationAction(action, context)}
            onClick={() => setChosen(action)}
          />
        ))}
      </div>
      {openReportId && <p className="qv-t-caption qv-c-3">{t('actions.linksReport')}</p>}
      {chosen && (
        <ModerationActionDialog
          communityId={communityId}
          action={chosen}
          target={{ ...toModerationUser(user), name: member?.nickname || user.displayName }}
          reportId={openReportId}
          messageId={chosen === 'DELETE_MESSAGE' ? (message?.id ?? null) : null}
          onClose={() => setChosen(null)}
        />
      )}
    </ModerationPanel>
  )
}

/** The moderator's permissions by their own roles. */
function useActionContext(
  communityId: Snowflake,
  { user, member, ban }: ModerationUserRecord,
  message: MessageReference | null,
): ModerationActionContext {
  const isSelf = useGatewayStore((state) => state.me?.id === user.id)
  const perms = useGatewayStore((state) => selectRealPermissions(state, communityId))
  const messagePerms = useGatewayStore((state) =>
    message && state.channels[message.channelId] ? selectRealChannelPermissions(state, message.channelId) : null,
  )
  const above = useGatewayStore(
    (state) => member !== null && selfOutranksMember(state, communityId, { userId: user.id, roleIds: member.roleIds }),
  )
  return { isSelf, perms, messagePerms, isMember: member !== null, above, banned: ban !== null, message }
}

interface ActionButtonProps {
  action: DialogAction
  check: ModerationCheck
  onClick: () => void
}

function ActionButton({ action, check, onClick }: ActionButtonProps) {
  const { t, lang } = useModerationI18n()
  const reasonId = useId()
  const variant = MILD_ACTIONS.has(action) ? 'secondary' : 'danger-ghost'
  const label = t(`actions.${action}.button`)
  if (check.ok) {
    return (
      <Button size="sm" variant={variant} icon={ACTION_ICONS[action]} onClick={onClick}>
        {label}
      </Button>
    )
  }
  const reason =
    check.block === 'permission'
      ? t('blocks.permission', { permission: PERMISSION_INFO[check.permission][lang].label })
      : t(`blocks.${check.block}`)
  return (
    <>
      <Tooltip content={reason}>
        <Button
          size="sm"
          variant={variant}
          icon={ACTION_ICONS[action]}
          className="is-blocked"
          aria-disabled="true"
          aria-describedby={reasonId}
        >
          {label}
        </Button>
      </Tooltip>
      <span id={reasonId} hidden>
        {reason}
      </span>
    </>
  )
}
