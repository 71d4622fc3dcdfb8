import type { InvitePreview } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { Button, CommunityIcon, Input, Skeleton } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { summaryToCommunityView, useInvite } from '../../../core/communities/communities'
import { SITE_URL } from '../../../core/host/config'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { DialogForm } from '../../../shell/parts/DialogForm'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { acceptInvite } from '../invite/api'
import { useInviteCounts } from '../invite/inviteCounts'
import { parseInviteInput } from '../invite/parseInviteInput'

const SITE_HOST = new URL(SITE_URL).host

interface JoinStepProps {
  initialText: string
  onBack: () => void
  onOpen: (communityId: Snowflake) => void
}

/** Looks an invite up by its link or code, and joins. */
export function JoinStep({ initialText, onBack, onOpen }: JoinStepProps) {
  const { t } = useI18nNamespace('community')
  const errorText = useApiErrorText()
  const [text, setText] = useState(initialText)
  const [code, setCode] = useState(() => parseInviteInput(initialText))
  const { isSending: isJoining, error, setError, submit } = useSubmission(errorText)
  const lookup = useInvite(code ?? '', code !== null)
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])

  function find() {
    const found = parseInviteInput(text)
    // Entering the same code again repeats a failed lookup.
    if (found && found === code && lookup.isError) void lookup.refetch()
    setCode(found)
    setError(found ? null : t('wizard.joinInvalid'))
  }

  const join = (accepted: string) =>
    submit(async () => {
      const community = await acceptInvite(accepted)
      useGatewayStore.getState().apply('COMMUNITY_CREATE', community)
      // People who have closed the dialog meanwhile do something else, perhaps in another dialog.
      if (isOpen.current) onOpen(community.id)
    })

  return (
    <div className="cwiz-join">
      <DialogForm className="cwiz-join-form" isSending={isJoining} onSubmit={find}>
        <Input
          type="url"
          label={t('wizard.joinLabel')}
          placeholder={t('wizard.joinPlaceholder', { host: SITE_HOST })}
          autoFocus
          autoComplete="off"
          spellCheck={false}
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        <Button type="submit" variant="secondary">
          {t('wizard.joinCheck')}
        </Button>
      </DialogForm>
      <p className="qv-t-caption qv-c-3 cwiz-note">{t('wizard.joinExamples', { host: SITE_HOST })}</p>
      {code && lookup.isFetching && !lookup.data && <Skeleton h={72} r="var(--radius-lg)" />}
      {code && lookup.data && (
        <FoundInvite
          invite={lookup.data}
          isJoining={isJoining}
          onJoin={() => void join(code)}
          onOpen={() => onOpen(lookup.data.community.id)}
        />
      )}
      <DialogError text={error ?? (code && lookup.isError && !lookup.isFetching ? lookupError(lookup.error) : null)} />
      <Button variant="ghost" icon="back" className="cwiz-join-back" onClick={onBack}>
        {t('actions.back')}
      </Button>
    </div>
  )

  function lookupError(reason: unknown): string | null {
    if (!(reason instanceof ApiError)) return null
    return reason.code === 'UNKNOWN_INVITE' ? t('invitePage.invalidTitle') : errorText(reason)
  }
}

interface FoundInviteProps {
  invite: InvitePreview
  isJoining: boolean
  onJoin: () => void
  onOpen: () => void
}

function FoundInvite({ invite, isJoining, onJoin, onOpen }: FoundInviteProps) {
  const { t } = useI18nNamespace('community')
  const countsText = useInviteCounts()
  return (
    <div className="cwiz-found">
      <CommunityIcon community={summaryToCommunityView(invite.community)} size={48} radius={15} />
      <span className="cwiz-found-text">
        <span className="qv-t-h3 qv-truncate">{invite.community.name}</span>
        <span className="qv-t-sm qv-c-3">{countsText(invite)}</span>
      </span>
      {invite.member ? (
        <Button variant="secondary" onClick={onOpen}>
          {t('invitePage.open')}
        </Button>
      ) : (
        <Button loading={isJoining} onClick={onJoin}>
          {t('invitePage.join')}
        </Button>
      )}
    </div>
  )
}
