import type { Community } from '@kelva/contract/records'
import { Button, CommunityIcon, Icon, Skeleton } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { summaryToCommunityView } from '../../../core/communities/communities'
import { copyText } from '../../../core/host/clipboard'
import { inviteUrl } from '../../../core/people/conversations'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { createInvite } from '../invite/api'
import { InviteLinkRow } from '../invite/InviteLinkRow'
import { readyInviteChannel } from './wizardModel'

interface ReadyStepProps {
  community: Community
  onInvite: () => void
  onOpen: () => void
  onCopied: () => void
}

/** The community exists; its first invite link can be copied. */
export function ReadyStep({ community, onInvite, onOpen, onCopied }: ReadyStepProps) {
  const { t } = useI18nNamespace('community')
  const errorText = useApiErrorText()
  const channelId = readyInviteChannel(community)
  const [link, setLink] = useState<string | null>(null)
  const [error, setError] = useState<unknown>(null)

  const hasAsked = useRef(false)
  useEffect(() => {
    // Requests the link only once, also when the effect runs twice; its answer is used in any case.
    if (hasAsked.current || !channelId) return
    hasAsked.current = true
    createInvite(channelId).then(({ code }) => setLink(inviteUrl(code)), setError)
  }, [channelId])

  return (
    <div className="cwiz-ready">
      <span className="cwiz-ready-icon">
        <CommunityIcon community={summaryToCommunityView(community)} size={88} radius={26} />
        <Icon name="sparkle" size={22} className="cwiz-sparkle" />
      </span>
      {channelId && (
        <div className="cwiz-ready-invite">
          <span className="qv-t-caption qv-c-3">{t('wizard.inviteLink')}</span>
          {link ? (
            <InviteLinkRow link={link} label={t('wizard.inviteLink')}>
              <Button variant="secondary" icon="copy" onClick={async () => (await copyText(link)) && onCopied()}>
                {t('invite.copy')}
              </Button>
            </InviteLinkRow>
          ) : error ? (
            <DialogError text={errorText(error)} />
          ) : (
            <Skeleton h={40} r="var(--radius-md)" />
          )}
        </div>
      )}
      <div className="cwiz-ready-actions">
        <Button variant="secondary" icon="invite" onClick={onInvite}>
          {t('wizard.inviteFriends')}
        </Button>
        <Button iconRight="chevron-right" autoFocus onClick={onOpen}>
          {t('wizard.openCommunity')}
        </Button>
      </div>
    </div>
  )
}
