import type { Invite } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { Avatar, Badge, IconButton, Tooltip, useToast } from '@kelva/ui'
import { copyText } from '../../../core/host/clipboard'
import { inviteUrl } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { useNow } from '../../../core/texts/format'
import { RelativeTime } from '../../../shell/parts/dates'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'

interface InviteTableProps {
  invites: readonly Invite[]
  /** The code as it may be seen. */
  shownCode: (invite: Invite) => string
  onRevoke: (invite: Invite) => void
}

export function InviteTable({ invites, shownCode, onRevoke }: InviteTableProps) {
  const { t } = useCommunitySettingsI18n()
  return (
    <table className="adm-table adm-table--invites">
      <caption className="qv-sr">{t('invites.caption')}</caption>
      <thead>
        <tr>
          {(['code', 'inviter', 'uses', 'expires', 'channel'] as const).map((column) => (
            <th key={column} scope="col">
              {t(`invites.cols.${column}`)}
            </th>
          ))}
          <th scope="col">
            <span className="qv-sr">{t('invites.cols.actions')}</span>
          </th>
        </tr>
      </thead>
      <tbody>
        {invites.map((invite) => (
          <InviteRow key={invite.code} invite={invite} code={shownCode(invite)} onRevoke={() => onRevoke(invite)} />
        ))}
      </tbody>
    </table>
  )
}

function InviteRow({ invite, code, onRevoke }: { invite: Invite; code: string; onRevoke: () => void }) {
  const { t } = useCommunitySettingsI18n()
  const { inviter, uses, maxUses, channelId } = invite
  return (
    <tr>
      <td>
        <span className="adm-code">
          <code>{code}</code>
          <CopyButton invite={invite} label={t('invites.copy', { code })} />
        </span>
      </td>
      <td>
        {inviter ? (
          <span className="adm-person">
            <Avatar person={toBasicPersonView(inviter)} size={24} decorative />
            <span className="qv-truncate">{inviter.displayName}</span>
          </span>
        ) : (
          <span className="qv-c-3">{t('invites.unknownInviter')}</span>
        )}
      </td>
      <td data-label={t('invites.cols.uses')}>
        {maxUses > 0 ? t('invites.usesOf', { uses, max: maxUses }) : t('invites.usesUnlimited', { uses })}
      </td>
      <td data-label={t('invites.cols.expires')}>
        <Expiry invite={invite} />
      </td>
      <td>
        <ChannelName id={channelId} />
      </td>
      <td>
        <Tooltip content={t('invites.revoke')}>
          <IconButton
            icon="delete"
            danger
            nativeTitle={false}
            label={t('invites.revokeCode', { code })}
            onClick={onRevoke}
          />
        </Tooltip>
      </td>
    </tr>
  )
}

function CopyButton({ invite, label }: { invite: Invite; label: string }) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  async function copy() {
    const isCopied = await copyText(inviteUrl(invite.code))
    toast({
      id: 'cs-copy',
      tone: isCopied ? 'success' : 'error',
      title: t(isCopied ? 'invites.copied' : 'invites.copyFailed'),
    })
  }
  return <IconButton icon="copy" size="sm" label={label} onClick={copy} />
}

function Expiry({ invite: { expiresAt, temporary } }: { invite: Invite }) {
  const { t } = useCommunitySettingsI18n()
  const now = useNow()
  return (
    <>
      {!expiresAt ? (
        <span className="qv-c-3">{t('invites.never')}</span>
      ) : Date.parse(expiresAt) <= now ? (
        <span className="qv-c-3">{t('invites.expired')}</span>
      ) : (
        <RelativeTime date={expiresAt} />
      )}
      {temporary && (
        <>
          {' '}
          <Tooltip content={t('invites.temporaryHelp')}>
            {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches its explanation. */}
            <span tabIndex={0}>
              <Badge tone="warning">{t('invites.temporary')}</Badge>
            </span>
          </Tooltip>
        </>
      )}
    </>
  )
}

function ChannelName({ id }: { id?: Snowflake | null }) {
  const { t } = useCommunitySettingsI18n()
  const name = useGatewayStore((state) => (id ? state.channels[id]?.name : undefined))
  if (!id) return '—'
  return name === undefined ? <span className="qv-c-3">{t('invites.hiddenChannel')}</span> : `# ${name}`
}
