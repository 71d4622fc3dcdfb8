/*
 * Stands where the channel's content would be and offers the one step that fits the barrier:
 * confirming, adding a birth date, or just leaving. The barrier selects the texts, the main button
 * and which button takes the opening focus. Nothing here opens the channel itself; the parent
 * passes the barrier in and decides what is shown once it changes.
 */
import type { Channel, Snowflake } from '@kelva/contract/records'
import { Button, EmptyState, Topbar } from '@kelva/ui'
import { useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { BirthDatePrompt } from '../../../auth/BirthDatePrompt'
import { type AgeBarrier, confirmAdult } from '../../../core/communities/ageRestriction'
import { channelIcon } from '../../../core/communities/channelIcons'
import { NotificationBell } from '../../../shell/NotificationBell'
import { useOpeningFocus } from '../../chat'

interface AgeRestrictedChannelProps {
  channel: Channel
  communityId: Snowflake
  barrier: AgeBarrier
}

/** In place of an age-restricted channel: the question, or why it stays closed. */
export function AgeRestrictedChannel({ channel, communityId, barrier }: AgeRestrictedChannelProps) {
  const { t } = useTranslation('auth')
  const navigate = useNavigate()
  // The prompt also requires the barrier to be 'birth-date', so it disappears when the barrier
  // changes, even if this is still true.
  const [isAdding, setAdding] = useState(false)
  // Each barrier maps to a title key and a description key: 'minor' gives 'ageGate.closed' and
  // 'ageGate.minor'. With as const the keys stay literal types and each entry stays a pair.
  const texts = {
    question: ['ageGate.title', 'ageGate.question'],
    minor: ['ageGate.closed', 'ageGate.minor'],
    'birth-date': ['ageGate.closed', 'birthPrompt.restricted'],
  } as const
  const [title, description] = texts[barrier]
  const textId = useId()
  const firstButton = useRef<HTMLButtonElement>(null)
  useOpeningFocus(channel.id, firstButton, false)
  // Spread onto exactly one button: confirm for 'question', add for 'birth-date', leave for
  // 'minor'. That button holds the ref used for focus, and its description points at the title and
  // text, so a screen reader can read the reason along with the button.
  const first = { ref: firstButton, 'aria-describedby': `${textId}-title ${textId}-text` }
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={channel.name}>
      <Topbar
        icon={channelIcon(channel.type)}
        title={channel.name}
        description={channel.topic}
        wrapAction={(id) => id === 'inbox' && <NotificationBell />}
        actionLabels={{ inbox: t('notifications:bell') }}
      />
      <div className="ch-center">
        <EmptyState
          kind="no-permission"
          title={<span id={`${textId}-title`}>{t(title)}</span>}
          description={<span id={`${textId}-text`}>{t(description)}</span>}
          action={
            <div className="ch-age-actions">
              {barrier === 'question' && (
                <Button {...first} onClick={confirmAdult}>
                  {t('ageGate.confirm')}
                </Button>
              )}
              {barrier === 'birth-date' && (
                <Button {...first} onClick={() => setAdding(true)}>
                  {t('birthPrompt.title')}
                </Button>
              )}
              <Button
                {...(barrier === 'minor' && first)}
                variant="secondary"
                onClick={() => navigate(`/c/${communityId}`)}
              >
                {t('ageGate.leave')}
              </Button>
            </div>
          }
        />
      </div>
      {isAdding && barrier === 'birth-date' && <BirthDatePrompt onLater={() => setAdding(false)} />}
    </main>
  )
}
