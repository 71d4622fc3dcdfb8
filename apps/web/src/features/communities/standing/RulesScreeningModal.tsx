import type { Snowflake } from '@kelva/contract/records'
import { Button, CommunityIcon, Modal, Skeleton, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { communityKeys } from '../../../core/communities/communities'
import { useGatewayStore } from '../../../core/realtime/store'
import { toCommunityView } from '../../../core/realtime/views'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { RichText } from '../../chat'
import { CheckLine } from '../CheckLine'
import { acceptRules, useCommunityRules } from './api'
import './standing.css'

interface RulesScreeningModalProps {
  communityId: Snowflake
  unasked?: boolean
  onClose: () => void
}

/** Shows a community's rules and asks for their acceptance. The server then lets the member write. */
export function RulesScreeningModal({ communityId, unasked, onClose }: RulesScreeningModalProps) {
  const { t } = useTranslation('community')
  const queryClient = useQueryClient()
  const { toast } = useToast()
  const community = useGatewayStore((state) => state.communities[communityId])
  const [hasAgreed, setHasAgreed] = useState(false)
  const { isSending, error, submit } = useSubmission(useApiErrorText())
  const name = community?.name ?? ''

  const accept = () =>
    submit(async () => {
      await acceptRules(communityId)
      void queryClient.invalidateQueries({ queryKey: communityKeys.home(communityId) })
      toast({ tone: 'success', title: t('rules.accepted') })
      onClose()
    })

  return (
    <Modal
      open
      unasked={unasked}
      onOpenChange={(open) => !open && onClose()}
      title={t('rules.title', { name })}
      description={t('rules.description')}
      dismissable={!isSending}
      footer={
        <>
          <Button variant="ghost" disabled={isSending} onClick={onClose}>
            {t('rules.later')}
          </Button>
          <Button loading={isSending} disabled={!hasAgreed} onClick={accept}>
            {t('rules.accept')}
          </Button>
        </>
      }
    >
      <div className="dialog-form">
        {community && (
          <div className="rules-community">
            <CommunityIcon community={toCommunityView(community)} size={36} radius={11} />
            <span className="qv-t-label qv-truncate">{name}</span>
          </div>
        )}
        <RulesBox communityId={communityId} />
        <CheckLine label={t('rules.agree')} checked={hasAgreed} onChange={setHasAgreed}>
          {t('rules.agree')}
        </CheckLine>
        <DialogError text={error} />
      </div>
    </Modal>
  )
}

function RulesBox({ communityId }: { communityId: Snowflake }) {
  const { t } = useTranslation('community')
  const errorText = useApiErrorText()
  const { data, error, isPending, isFetching, refetch } = useCommunityRules(communityId)
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: a box that scrolls must be reached by the keyboard
    <section className="rules-box" aria-label={t('rules.listLabel')} aria-busy={isPending} tabIndex={0}>
      {isPending && ['90%', '75%', '82%'].map((width) => <Skeleton key={width} w={width} h={12} />)}
      {data?.rules && <RichText content={data.rules} communityId={communityId} />}
      {data && !data.rules && t('rules.none')}
      {!data && error && (
        <div className="rules-failed">
          <span>{errorText(error)}</span>
          <Button variant="secondary" size="sm" icon="refresh" loading={isFetching} onClick={() => refetch()}>
            {t('actions.retry')}
          </Button>
        </div>
      )}
    </section>
  )
}
