import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button, Modal, Skeleton, Switch } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { hasPage } from '../../../core/routes/pages'
import { updateCachedData } from '../../../core/server/cachedData'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useAction } from '../../../shell/parts/useAction'
import { type CommunityPrivacy, communityPrivacyKey, saveCommunityPrivacy, useCommunityPrivacy } from './api'
import { effectiveSwitch } from './effectiveSwitch'
import './standing.css'
import '../../../shell/parts/dialogForms.css'

/** Which members of a community may write to the user, or send them a friend request. */
export function CommunityPrivacyModal({ communityId, onClose }: { communityId: Snowflake; onClose: () => void }) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  const errorText = useApiErrorText()
  const name = useGatewayStore((state) => state.communities[communityId]?.name)
  const { data: privacy, error, isPending, refetch } = useCommunityPrivacy(communityId)
  const { isSaving, save } = useSave(communityId)
  const hasChoices = privacy !== undefined && (privacy.allowDms !== null || privacy.allowFriendRequests !== null)

  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={t('privacy.title')}
      description={name}
      footer={
        <>
          <Button
            variant="ghost"
            disabled={!hasChoices || isSaving}
            onClick={() => save({ allowDms: null, allowFriendRequests: null })}
          >
            {t('privacy.reset')}
          </Button>
          <Button onClick={onClose}>{t('privacy.done')}</Button>
        </>
      }
    >
      <div className="dialog-form">
        <p className="qv-t-sm qv-c-2 privacy-text">{t('privacy.lead')}</p>
        {isPending && (
          <div role="group" aria-busy="true" aria-label={t('privacy.loading')} className="privacy-loading">
            <Skeleton w="70%" h={14} />
            <Skeleton w="55%" h={14} />
          </div>
        )}
        {!privacy && error && (
          <Banner
            tone="danger"
            icon="warning"
            action={
              <Button variant="ghost" size="sm" onClick={() => refetch()}>
                {t('privacy.retry')}
              </Button>
            }
          >
            {errorText(error)}
          </Banner>
        )}
        {privacy && (
          <>
            <PrivacyToggleRow
              label={t('privacy.dms')}
              help={t(privacy.locked.dms ? 'privacy.dmsLocked' : 'privacy.dmsHelp')}
              checked={effectiveSwitch(privacy.allowDms, privacy.defaults.allowDms, privacy.locked.dms)}
              disabled={isSaving || privacy.locked.dms}
              onChange={(allowDms) => save({ allowDms })}
            />
            <PrivacyToggleRow
              label={t('privacy.friendRequests')}
              help={t(privacy.locked.friendRequests ? 'privacy.friendRequestsLocked' : 'privacy.friendRequestsHelp')}
              checked={effectiveSwitch(
                privacy.allowFriendRequests,
                privacy.defaults.allowFriendRequests,
                privacy.locked.friendRequests,
              )}
              disabled={isSaving || privacy.locked.friendRequests}
              onChange={(allowFriendRequests) => save({ allowFriendRequests })}
            />
            <p className="qv-t-caption qv-c-3 privacy-text">
              {t('privacy.defaultsNote')}{' '}
              {hasPage('/settings/privacy') && (
                <button
                  type="button"
                  className="qv-link"
                  onClick={() => {
                    onClose()
                    navigate('/settings/privacy#us-dm')
                  }}
                >
                  {t('privacy.globalLink')}
                </button>
              )}
            </p>
          </>
        )}
      </div>
    </Modal>
  )
}

/** A switch changes only after the server's answer, so that it never shows what is not true. */
function useSave(communityId: Snowflake) {
  const { t } = useTranslation('community')
  const queryClient = useQueryClient()
  const { isBusy: isSaving, run } = useAction()
  const save = (choices: Parameters<typeof saveCommunityPrivacy>[1]) =>
    run(() => saveCommunityPrivacy(communityId, choices), {
      done(saved) {
        updateCachedData<CommunityPrivacy>(queryClient, { queryKey: communityPrivacyKey(communityId) }, () => saved)
        return t('privacy.saved')
      },
      // Also after a failure: only the answer may have been lost.
      after: () => queryClient.invalidateQueries({ queryKey: communityPrivacyKey(communityId) }),
    })
  return { isSaving, save }
}

interface PrivacyToggleRowProps {
  label: string
  help: string
  checked: boolean
  disabled: boolean
  onChange: (checked: boolean) => void
}

function PrivacyToggleRow({ label, help, checked, disabled, onChange }: PrivacyToggleRowProps) {
  return (
    <div className="privacy-row">
      <div>
        <div className="qv-t-label">{label}</div>
        <div className="qv-t-caption qv-c-3">{help}</div>
      </div>
      <Switch checked={checked} disabled={disabled} label={label} onCheckedChange={onChange} />
    </div>
  )
}
