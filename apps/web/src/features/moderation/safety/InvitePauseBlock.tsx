import { HOUR_MS } from '@kelva/contract/durations'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { Banner, Button, SelectField } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { serverNow } from '../../../core/gateway/serverNow'
import { useDateText } from '../../../shell/parts/dates'
import { useAction } from '../../../shell/parts/useAction'
import { SettingsBlock } from '../../../shell/settingsKit'
import { saveSafetySettings } from './api'
import { useSafetyI18n } from './texts'

/** Hours. */
const INVITE_PAUSE_PRESETS = [1, 6, 24, 168] as const

interface InvitePauseBlockProps {
  communityId: Snowflake
  pausedUntil: IsoTime | null
}

/** Pauses invites for a while, or allows them again. Applies at once. */
export function InvitePauseBlock({ communityId, pausedUntil }: InvitePauseBlockProps) {
  const { t } = useSafetyI18n()
  return (
    <SettingsBlock id="cs-sec-invites" title={t('invites.title')} description={t('invites.description')}>
      {pausedUntil !== null && Date.parse(pausedUntil) > Date.now() ? (
        <Paused communityId={communityId} until={pausedUntil} />
      ) : (
        <Open communityId={communityId} />
      )}
    </SettingsBlock>
  )
}

function Paused({ communityId, until }: { communityId: Snowflake; until: IsoTime }) {
  const { t } = useSafetyI18n()
  const { rel, full } = useDateText()
  const { isSending, pauseFor } = usePause(communityId)
  return (
    <Banner
      tone="warning"
      icon="lock"
      action={
        <Button size="sm" variant="secondary" loading={isSending} onClick={() => void pauseFor(null)}>
          {t('invites.resume')}
        </Button>
      }
    >
      {t('invites.pausedUntil', { time: full(until), relative: rel(until) })}
    </Banner>
  )
}

function Open({ communityId }: { communityId: Snowflake }) {
  const { t } = useSafetyI18n()
  const { isSending, pauseFor } = usePause(communityId)
  const [hours, setHours] = useState<number>(INVITE_PAUSE_PRESETS[0])
  return (
    <>
      <div className="mod-pause">
        <SelectField
          label={t('invites.duration')}
          value={hours}
          onChange={(event) => setHours(Number(event.target.value))}
        >
          {INVITE_PAUSE_PRESETS.map((preset) => (
            <option key={preset} value={preset}>
              {t(`invites.presets.${preset}`)}
            </option>
          ))}
        </SelectField>
        <Button variant="secondary" icon="lock" loading={isSending} onClick={() => void pauseFor(hours)}>
          {t('invites.pause')}
        </Button>
      </div>
      <p className="qv-t-caption qv-c-3">{t('invites.active')}</p>
    </>
  )
}

function usePause(communityId: Snowflake) {
  const { t } = useSafetyI18n()
  const queryClient = useQueryClient()
  const { isBusy: isSending, run } = useAction()
  async function save(hours: number | null) {
    const until = hours && new Date((await serverNow()) + hours * HOUR_MS).toISOString()
    return saveSafetySettings(queryClient, communityId, { invitesPausedUntil: until || null })
  }
  /** Null ends the pause. */
  const pauseFor = (hours: number | null) =>
    run(() => save(hours), { done: t(hours ? 'invites.paused' : 'invites.resumed') })
  return { isSending, pauseFor }
}
