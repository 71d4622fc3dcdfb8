import type { TrustSummary } from '@kelva/contract/arena'
import { textIn } from '@kelva/contract/localizedText'
import { Avatar, Badge, Chip, joinClassNames, Skeleton } from '@kelva/ui'
import { type ReactNode, useId } from 'react'
import { usePerson } from '../../../core/people/usePerson'
import { useGatewayStore } from '../../../core/realtime/store'
import { useArenaTrust } from '../api'
import { useArenaText } from '../arenaText'
import { TRUST_BAND_TONES } from './TrustBadge'
import { TrustMeter } from './TrustMeter'
import './trust.css'

const COMPONENTS = ['rematch', 'completion', 'punctuality'] as const
/** Hints with their own text; any other is shown as `other`. */
const HINTS: ReadonlySet<string> = new Set(['mic_off', 'rude', 'left_match', 'rank_mismatch', 'sabotage'])

interface TrustCardProps {
  /** In place of the user's handle. */
  subtitle?: ReactNode
  /** Follows after everything else. */
  footer?: ReactNode
  /** Shows the frame of a card. */
  framed?: boolean
}

/** The teammates' ratings of the user, in numbers. */
export function TrustCard({ subtitle, footer, framed = false }: TrustCardProps) {
  const { t } = useArenaText()
  const headingId = useId()
  const me = useGatewayStore((state) => state.me)
  const person = usePerson(me)
  const { data: summary } = useArenaTrust()
  return (
    <section className={joinClassNames('arena-trust', framed && 'is-framed')} aria-labelledby={headingId}>
      <h2 id={headingId} className="qv-t-h3">
        {t('trust.title')}
      </h2>
      {me && (
        <div className="arena-trust-person">
          <Avatar person={person} size={44} decorative />
          <div>
            <b className="qv-truncate">{person.name}</b>
            <span className="qv-t-caption qv-c-3 qv-truncate">{subtitle ?? `@${me.username}`}</span>
          </div>
        </div>
      )}
      {summary ? <Summary summary={summary} /> : <Skeleton h={180} r="var(--radius-lg)" />}
      {footer}
    </section>
  )
}

function Summary({ summary }: { summary: TrustSummary }) {
  const { t, lang } = useArenaText()
  const { score, band, countedRatings, minRatings, components, topTags, hints } = summary
  return (
    <>
      <p className="arena-trust-score">
        <b>{score ?? '—'}</b>
        <span className="qv-c-3">{t('trust.outOf')}</span>
        <Badge tone={TRUST_BAND_TONES[band]}>{t(`trust.band.${band}`)}</Badge>
      </p>
      <p className="qv-t-caption qv-c-3">
        {score === null
          ? t('trust.newBody', { count: Math.max(0, minRatings - countedRatings) })
          : t('trust.counted', { count: countedRatings })}
      </p>
      {COMPONENTS.map((name) => (
        <TrustMeter key={name} label={t(`trust.components.${name}`)} share={components[name]} />
      ))}
      {topTags.length > 0 && (
        <>
          <h3 className="qv-t-label">{t('trust.tags')}</h3>
          <ul className="arena-trust-tags">
            {topTags.map(({ code, label, count }) => (
              <li key={code}>
                <Chip tag>{t('trust.tagCount', { label: textIn(label, lang), count })}</Chip>
              </li>
            ))}
          </ul>
        </>
      )}
      {hints.map((hint) => (
        <p key={hint} className="qv-t-caption qv-c-2">
          {t(`trust.hints.${HINTS.has(hint) ? hint : 'other'}`)}
        </p>
      ))}
    </>
  )
}

/** The same on the user's own profile. */
export const ProfileTrustCard = () => <TrustCard framed />
