import type { ArenaCatalog, ArenaGame, ArenaGameProfile } from '@kelva/contract/arena'
import { SECOND_MS } from '@kelva/contract/durations'
import type { IsoTime } from '@kelva/contract/records'
import { Badge, Banner, Button, Icon } from '@kelva/ui'
import { keepToastsAbove } from '@kelva/ui/overlays/toastFloor'
import { type MouseEvent, type ReactNode, useId, useRef, useState } from 'react'
import { useRedrawAt } from '../../../core/hooks/runAt'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNow } from '../../../core/texts/format'
import { sameValue } from '../../../shell/parts/edits'
import { recordRow } from '../../../shell/parts/recordRow'
import { useArenaQueue, useArenaTrust, useQueueEstimate } from '../api'
import { useArenaText } from '../arenaText'
import { formatMatchDuration } from '../rules'
import { PartyInviteBanner } from './PartyInviteBanner'
import { PartyRow } from './PartyRow'
import { SearchFields } from './SearchFields'
import { differsFromProfile, isRankRequired, newSearchForm, profileIn, type SearchForm, teamSizeOf } from './searchForm'
import { useProfileSaving } from './useProfileSaving'
import { useQueueActions } from './useQueueActions'

const GOOD_TRUST = 80
/** Shorter waits are shown in seconds. */
const CLOCK_FROM_SECONDS = 90

interface QueueSettingsPanelProps {
  catalog: ArenaCatalog
  game: ArenaGame
  profile: ArenaGameProfile | undefined
}

/** The user's wishes for a team, and the search itself. */
export const QueueSettingsPanel = recordRow(function QueueSettingsPanel({
  catalog,
  game,
  profile,
}: QueueSettingsPanelProps) {
  const { t } = useArenaText()
  const titleId = useId()
  const meId = useGatewayStore((state) => state.me?.id)
  const { data: queue } = useArenaQueue(true)
  const [form, setForm] = useState(() => newSearchForm(game, profile))
  const rankField = useRef<HTMLSelectElement>(null)
  /** The search was refused for want of a rank. */
  const [asksRank, setAsksRank] = useState(false)
  const { isBusy, join, leave, widen } = useQueueActions()
  const saveProfile = useProfileSaving((sent, stored) =>
    setForm((current) => {
      const { rankId, roleIds, region } = newSearchForm(game, stored)
      // Something else may have been chosen since.
      return sameValue(profileIn(game, current), sent) ? { ...current, rankId, roleIds, region } : current
    }),
  )

  const ticket = queue?.ticket ?? null
  const cooldownUntil = queue?.cooldownUntil ?? null
  const cooldownEnd = cooldownUntil === null ? null : Date.parse(cooldownUntil)
  useRedrawAt(cooldownEnd)
  const isCooling = cooldownEnd !== null && cooldownEnd > Date.now()

  const party = queue?.party?.gameId === game.id ? queue.party : null
  const isLeader = party?.leader.id === meId
  const teamSize = teamSizeOf(game, form)
  const search = { gameId: game.id, mode: form.mode, teamSize, region: form.region }
  // One place has to stay free for somebody new.
  const isPartyTooBig = party !== null && party.members.length + 1 >= teamSize

  function choose(change: Partial<SearchForm>) {
    const chosen = { ...form, ...change }
    setForm(chosen)
    // A party's members never start the search, and yet it goes by their profiles.
    const next = profileIn(game, chosen)
    if (!sameValue(next, profileIn(game, form))) saveProfile(next)
  }

  function find() {
    const isRankMissing = form.rankId === null && isRankRequired(game, form)
    setAsksRank(isRankMissing)
    if (isRankMissing) return rankField.current?.focus()
    join(
      {
        ...search,
        micRequired: form.mic,
        minTrust: form.trust ? GOOD_TRUST : null,
        turkishOnly: form.turkish,
        partyId: party && isLeader ? party.id : null,
      },
      differsFromProfile(form, game, profile) ? profileIn(game, form) : null,
    )
  }

  function caption(): ReactNode {
    if (ticket) return t('queue.range', { range: ticket.range })
    if (party && !isLeader) return t('party.leaderQueues')
    if (isPartyTooBig) return t('party.tooBig')
    return <ExpectedWait search={search} />
  }

  return (
    <section className="qv-card arena-queue" aria-labelledby={titleId}>
      <h2 id={titleId} className="qv-t-h3">
        {t('settings.title')}
      </h2>
      {queue?.partyInvites.map((invite) => (
        <PartyInviteBanner
          key={invite.id}
          invite={invite}
          gameName={catalog.games.find(({ id }) => id === invite.gameId)?.name ?? ''}
        />
      ))}
      <SearchFields
        catalog={catalog}
        game={game}
        form={{ ...form, teamSize }}
        disabled={ticket !== null}
        rankField={rankField}
        asksRank={asksRank}
        onChange={choose}
      />
      <div className="arena-pool">
        <Icon name="lock" size={16} />
        <span>{t(`pool.${catalog.eligibility.pool ?? 'ADULT'}`)}</span>
        <Badge tone="success" icon="check">
          {t('pool.verified')}
        </Badge>
      </div>
      <PartyRow game={game} party={party} canInvite={ticket === null} />
      {ticket?.prompt === 'widen' && (
        <Banner
          tone="accent"
          icon="info"
          action={
            <Button size="sm" onClick={widen}>
              {t('queue.widen')}
            </Button>
          }
        >
          {t('queue.widenPrompt')}
        </Banner>
      )}
      {isCooling && (
        // Its clock would be announced every second.
        <Banner tone="warning" icon="clock" live="off">
          <Cooldown end={cooldownEnd} />
        </Banner>
      )}
      <div ref={keepToastsAbove} className="arena-queue-action">
        {ticket ? (
          <Button
            block
            size="lg"
            variant="secondary"
            className="arena-searching"
            disabled={isBusy || ticket.status !== 'SEARCHING'}
            onClick={unlessDoubled(leave)}
          >
            <SearchTime since={ticket.since} />
          </Button>
        ) : (
          <Button
            block
            size="lg"
            icon="search"
            loading={isBusy}
            disabled={isCooling || isPartyTooBig || (party !== null && !isLeader)}
            onClick={unlessDoubled(find)}
          >
            {t('settings.find')}
          </Button>
        )}
        <p className="arena-queue-caption" aria-live="polite">
          {caption()}
        </p>
      </div>
    </section>
  )
})

/** The search begins and ends at the same place: the second click of a double click must not take back the first. */
const unlessDoubled = (act: () => void) => (event: MouseEvent) => {
  if (event.detail < 2) act()
}

// ── Texts that run ──────────────────────────────────────────────────────────────────────────────────────────────────

function SearchTime({ since }: { since: IsoTime }) {
  const { t } = useArenaText()
  return t('queue.searching', { time: formatMatchDuration(useNow(SECOND_MS) - Date.parse(since)) })
}

function Cooldown({ end }: { end: number }) {
  const { t } = useArenaText()
  return t('queue.cooldown', { time: formatMatchDuration(end - useNow(SECOND_MS)) })
}

/** Drawn, and asked for, only while nothing is searched. */
function ExpectedWait({ search }: { search: Parameters<typeof useQueueEstimate>[0] }) {
  const { t } = useArenaText()
  const seconds = useQueueEstimate(search).data?.seconds
  const { data: trust } = useArenaTrust()
  const time =
    seconds &&
    (seconds < CLOCK_FROM_SECONDS ? t('queue.seconds', { count: seconds }) : formatMatchDuration(seconds * SECOND_MS))
  const wait = time ? t('queue.estimate', { time }) : t('settings.wait')
  return trust?.zelThisWeek == null ? wait : `${wait} · ${t('queue.zelHint')}`
}
