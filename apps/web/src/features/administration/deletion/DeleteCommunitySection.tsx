/*
 * Shows what a deletion takes away and sends it once the user has typed the community's name and,
 * with two-factor sign-in, a code. The same readiness check governs the button and the submit
 * handler. The request runs inside `useSubmission`, whose error appears above the button; success
 * leads to a notice and then to the home page.
 */
import { Banner, Button, Input, useToast } from '@kelva/ui'
import { type FormEvent, useState } from 'react'
import { useNavigate } from 'react-router'
import { useIsShown } from '../../../core/hooks/useIsShown'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { unlessGone } from '../../../core/server/unlessGone'
import { TwoStepCodeInput } from '../../../shell/parts/TwoStepCodeInput'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { deleteCommunity } from '../api'
import type { SectionProps } from '../sections'
import { confirmNameMatches } from './confirmNameMatches'
import './deletion.css'

/**
 * Each entry is the last part of a text key under `delete.consequences`, so a new one needs its
 * text.
 */
const CONSEQUENCES = ['messages', 'members', 'invites'] as const

/** Ends the community for everybody. */
export function DeleteCommunitySection({ communityId }: SectionProps) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const navigate = useNavigate()
  const isShown = useIsShown()
  // Falls back to an empty name when the store has no such community. `confirmNameMatches` refuses
  // blank input, so nothing can match then.
  const name = useGatewayStore((state) => state.communities[communityId]?.name ?? '')
  const withCode = useGatewayStore((state) => state.me?.twoFactorEnabled === true)
  const [typedName, setTypedName] = useState('')
  const [code, setCode] = useState('')
  const { isSending, error, submit } = useSubmission(useApiErrorText())
  // Spaces around the name do not count, but case does: " Chess " matches "Chess" and "chess" does
  // not. The code only has to be filled in; whether it is right shows in the answer to the
  // request.
  const isReady = confirmNameMatches(typedName, name) && (!withCode || code !== '')

  function confirm(event: FormEvent) {
    // Otherwise the browser would submit the form itself and reload the page.
    event.preventDefault()
    if (!isReady) return
    void submit(async () => {
      // A try without an answer may have worked all the same.
      const body = { name: typedName.trim(), ...(withCode && { code }) }
      // A repeated try can find the community already gone, hence the error code passed here. If
      // this rejects, neither the notice nor the navigation below happens.
      await unlessGone(deleteCommunity(communityId, body), 'UNKNOWN_COMMUNITY')
      // The notice of the community's end has the same id, so that only one of them is shown.
      toast({ id: `gone-${communityId}`, tone: 'success', title: t('delete.done', { name }) })
      // The user may have moved on while the request ran and is then left where they are.
      // Replacing the history entry keeps Back from leading to the settings of a deleted
      // community.
      if (isShown()) void navigate('/home', { replace: true })
    })
  }

  return (
    <section aria-labelledby="delete-title" className="adm-deletion">
      <h2 id="delete-title" className="qv-t-h3">
        {t('delete.title', { name })}
      </h2>
      <p className="qv-t-body">{t('delete.explain')}</p>
      <ul className="qv-t-body qv-c-2">
        {CONSEQUENCES.map((consequence) => (
          <li key={consequence}>{t(`delete.consequences.${consequence}`)}</li>
        ))}
      </ul>
      <form onSubmit={confirm}>
        <Input
          label={t('delete.typeName')}
          help={t('delete.typeNameHelp', { name })}
          autoComplete="off"
          spellCheck={false}
          value={typedName}
          onChange={(event) => setTypedName(event.target.value)}
        />
        {withCode && (
          <TwoStepCodeInput label={t('delete.mfaCode')} help={t('delete.mfaHelp')} value={code} onChange={setCode} />
        )}
        {error && (
          <Banner tone="danger" icon="warning" live="assertive">
            {error}
          </Banner>
        )}
        <Button type="submit" variant="danger" icon="delete" disabled={!isReady} loading={isSending}>
          {t('delete.confirm')}
        </Button>
      </form>
    </section>
  )
}
