/*
 * Draws the bar above the film from the salon, the stores and the shared player. The kind of salon
 * and the member's remote decide which badges appear, while the buttons only call back to the
 * room, which owns the dialogs and the leaving. Values that change often are read in the small
 * components at the end, so that their updates do not render the whole bar.
 */
import { CINEMA_LIMITS, type Salon } from '@kelva/contract/cinema'
import { Badge, Button, CommunityIcon, Icon, IconButton, useBreakpoint } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { MobileNavButtons } from '../../../shell/MobileNavButtons'
import { maxDrift } from '../playback/drift'
import { type SalonPlayer, useFilmDrift } from '../players/useSalonPlayer'
import { useSalonStore } from '../salonStore'
import { driftSecondsText, remoteHolderLabel } from '../salonTexts'
import { usePlaybackStatus } from '../usePlaybackStatus'
import { AskToPause } from './AskToPause'

interface SalonHeaderProps {
  salon: Salon
  title: string
  salonPlayer: SalonPlayer
  onSettings: () => void
  onReport: () => void
  onLeave: () => void
  /** Absent while the chat is visible. */
  onOpenChat?: () => void
}

/** The salon's title, who controls it, and the buttons for its dialogs and for leaving. */
export function SalonHeader({ salon, title, salonPlayer, ...on }: SalonHeaderProps) {
  const { t } = useI18nNamespace('cinema')
  const isPhone = useBreakpoint() === 'mobile'
  const me = useSalonStore((state) => state.me)
  const community = useGatewayStore((state) => state.communities[salon.communityId ?? ''])
  // Selects the finished label instead of the members, so a change among them that leaves the
  // label equal does not render the header.
  const remoteHolder = useSalonStore(({ members }) =>
    remoteHolderLabel(t, salon, members, me.id, me.remote, community?.name),
  )
  const isShowing = salon.type === 'community'
  const leaveLabel = t(isShowing ? 'showing.leave' : 'salon.leave')

  // In a showing, a member without the remote gets the pause button and one with it gets the
  // holder's badge, never both. Other salons show the holder to everybody, and the drift unless a
  // screen is shared, since the facts claim no sync there either.
  return (
    <header className="cin-head">
      <MobileNavButtons />
      {isPhone ? null : isShowing && community ? (
        <CommunityIcon community={community} image={{ src: community.iconUrl, art: community.iconArt }} size={40} />
      ) : (
        <Icon name="film" size={24} />
      )}
      <div className="cin-head-text">
        <div className="cin-head-title">
          <h1 className="qv-truncate">{title}</h1>
          {isShowing && !isPhone && <LiveBadge />}
        </div>
        <SalonFacts salon={salon} community={community?.name} />
      </div>
      <div className="cin-head-badges">
        {isShowing && isPhone && <LiveBadge />}
        {isShowing && <Badge icon="stage">{t('showing.stageMode')}</Badge>}
        {isShowing && !me.remote && <AskToPause salonId={salon.id} />}
        {!isShowing && salon.sourceType !== 'screen' && <DriftBadge salonPlayer={salonPlayer} />}
        {(!isShowing || me.remote) && (
          <Badge tone="accent" icon="sliders">
            {remoteHolder}
          </Badge>
        )}
      </div>
      <div className="cin-head-acts">
        <IconButton
          icon="settings"
          label={t(me.owner ? 'salon.settings' : 'settings.titleMine')}
          onClick={on.onSettings}
        />
        <IconButton icon="report" label={t('report.title')} onClick={on.onReport} />
        {on.onOpenChat && <IconButton icon="chat" label={t('chat.open')} onClick={on.onOpenChat} />}
        {isPhone ? (
          <IconButton icon="logout" label={leaveLabel} onClick={on.onLeave} />
        ) : (
          <Button variant="ghost" size="sm" icon="logout" onClick={on.onLeave}>
            {leaveLabel}
          </Button>
        )}
      </div>
    </header>
  )
}

function SalonFacts({ salon, community }: { salon: Salon; community: string | undefined }): ReactNode {
  const { t } = useI18nNamespace('cinema')
  const count = useSalonStore((state) => state.memberCount)
  // Entries may be undefined or false and are dropped before joining. A shared screen outside a
  // community thus leaves two facts, the type and the source, with a single dot between them.
  const facts =
    salon.type === 'community'
      ? [community, t('showing.viewers', { count }), t('salon.sync')]
      : [
          community,
          t(`types.${salon.type}`),
          salon.sourceType !== 'screen' && t('salon.sync'),
          t(`sources.${salon.sourceType}`),
        ]
  return <p className="cin-head-facts qv-truncate">{facts.filter(Boolean).join(' · ')}</p>
}

function LiveBadge() {
  const { t } = useI18nNamespace('cinema')
  const status = usePlaybackStatus()
  // The countdown already counts as live; in the other states the component returns false, which
  // React draws as nothing.
  return (status === 'playing' || status === 'countdown') && <Badge tone="live">{t('showing.live')}</Badge>
}

/** The distance between the players of the salon. It changes twice a second, so it renders alone. */
function DriftBadge({ salonPlayer }: { salonPlayer: SalonPlayer }) {
  const { t } = useI18nNamespace('cinema')
  const language = useLanguage()
  const status = usePlaybackStatus()
  const mine = useFilmDrift(salonPlayer)
  const reported = useSalonStore((state) => state.drift)
  const meId = useSalonStore((state) => state.me.id)
  // This member's own entry is skipped because mine holds the local measurement. With reports from
  // 10 and 11 and meId 10, only the one from 11 is left.
  const others = Object.entries(reported).flatMap(([id, drift]) => (id === meId ? [] : drift))
  // Players are compared only while the film plays, so during a countdown or a pause there is no
  // badge at all.
  const drift = status === 'playing' ? maxDrift(mine, others) : null
  if (drift === null) return null
  // The limit itself is still good: the tone changes only when the drift exceeds badgeWarnMs.
  return (
    <Badge tone={drift > CINEMA_LIMITS.badgeWarnMs ? 'warning' : 'success'} icon="connection">
      {t('salon.syncBadge', { diff: driftSecondsText(t, drift, language) })}
    </Badge>
  )
}
