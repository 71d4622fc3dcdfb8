/*
 * Lays a dialog card over the room, with the source, the members and a foot for reminding,
 * reporting and starting. The salon and its members come from the store, so updates there redraw
 * the parts without props from above. In the foot, people with the remote get the start buttons
 * and the rest read who can start. Starting only sends the request: nothing here closes the lobby.
 */
import { countsAsReady, type Salon } from '@kelva/contract/cinema'
import { Button } from '@kelva/ui'
import { useEffect, useId, useRef, useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { cinemaApi } from '../api'
import type { SalonPlayer } from '../players/useSalonPlayer'
import { SalonReportDialog } from '../room/SalonReportDialog'
import { useSalonStore } from '../salonStore'
import { LobbyMembers } from './LobbyMembers'
import { LobbySource } from './LobbySource'
import { NudgeButton } from './NudgeButton'
import '../panels.css'
import './lobby.css'

interface SalonLobbyProps {
  salonPlayer: SalonPlayer
  title: string
}

/** Covers the room until the film starts: what will be watched, who is ready, and the start for everybody. */
export function SalonLobby({ salonPlayer, title }: SalonLobbyProps) {
  const { t } = useI18nNamespace('cinema')
  const titleId = useId()
  const card = useRef<HTMLElement>(null)
  const salon = useSalonStore((state) => state.salon)

  // After a break the lobby covers the element that had the focus.
  useEffect(() => {
    const { activeElement } = document
    // Focus is lost if it fell back to the body or sits inside an inert part, where keys no longer
    // reach it. Focus anywhere else is left alone. The card can take it because of its tabIndex of
    // -1.
    const isLost = activeElement === document.body || activeElement?.closest('[inert]')
    if (isLost) card.current?.focus({ preventScroll: true })
  }, [])

  // Must stay below the hooks, which have to run in the same order at each drawing. With no salon
  // at the first drawing, the ref is empty and the effect focuses nothing.
  if (!salon) return null
  return (
    <div className="cin-lobby">
      <section ref={card} tabIndex={-1} role="dialog" aria-labelledby={titleId} className="cin-lobby-card">
        <header className="cin-lobby-head">
          <p className="cin-eyebrow">{t('lobby.eyebrow', { title, type: t(`types.${salon.type}`) })}</p>
          <h2 id={titleId} className="qv-t-h2">
            {t('lobby.title')}
          </h2>
          <p className="cin-note">{t(salon.waitForAll ? 'lobby.leadWait' : 'lobby.leadFree')}</p>
        </header>
        <LobbySource salon={salon} salonPlayer={salonPlayer} />
        <LobbyMembers salon={salon} />
        <LobbyFoot salon={salon} />
      </section>
    </div>
  )
}

function LobbyFoot({ salon }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  // Reminders concern the state 'waiting' alone: members whose film is loading are left out, and
  // so is this person.
  const members = useSalonStore((state) => state.members)
  const me = useSalonStore((state) => state.me)
  // The dialog is mounted only while this is true, so it begins with fresh state each time it is
  // opened.
  const [isReporting, setIsReporting] = useState(false)
  return (
    <footer className="cin-lobby-foot">
      <div className="cin-lobby-asides">
        <NudgeButton
          salonId={salon.id}
          waiting={members.filter(({ user, readyState }) => readyState === 'waiting' && user.id !== me.id)}
          hasRemote={me.remote}
        />
        <Button variant="ghost" icon="report" onClick={() => setIsReporting(true)}>
          {t('report.title')}
        </Button>
      </div>
      {me.remote ? <StartButtons salon={salon} /> : <WhoStarts salon={salon} />}
      {isReporting && <SalonReportDialog salonId={salon.id} open onOpenChange={setIsReporting} />}
    </footer>
  )
}

/** After the start, the server sends a new state of the film, which closes the lobby. */
function StartButtons({ salon }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  const members = useSalonStore((state) => state.members)
  const { isBusy, run } = useAction(t('lobby.startFailed'))
  // Both buttons share one isBusy, and this tells which of them shows the loading sign.
  const [pressed, setPressed] = useState<'ready' | 'all'>('all')
  // Includes members with a different film, since countsAsReady accepts a mismatch.
  const ready = members.filter(countsAsReady).length
  // One ready member of two blocks the start, and the button then reads 1 of 2. The empty list is
  // tested separately because 0 < 0 is false and would let the start through before any members
  // are known.
  const isBlocked = salon.waitForAll && (ready < members.length || members.length === 0)
  const start = (whom: 'ready' | 'all') => {
    setPressed(whom)
    // The second argument is true to start with the ready members only, and false to start for
    // all.
    void run(() => cinemaApi.start(salon.id, whom === 'ready'))
  }
  // Only the start for all respects isBlocked. The start with those who are ready stays possible
  // while others are missing.
  return (
    <div className="cin-lobby-start">
      <Button variant="secondary" loading={isBusy && pressed === 'ready'} onClick={() => start('ready')}>
        {t('lobby.startReady')}
      </Button>
      <Button
        icon={isBlocked ? 'clock' : 'play'}
        disabled={isBlocked}
        loading={isBusy && pressed === 'all'}
        onClick={() => start('all')}
      >
        {isBlocked ? t('lobby.readyCount', { ready, total: members.length }) : t('lobby.start')}
      </Button>
    </div>
  )
}

function WhoStarts({ salon }: { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  // A shared screen names the owner whatever the remote policy says.
  const isOwnerOnly = salon.remotePolicy === 'owner' || salon.sourceType === 'screen'
  return (
    <p className="cin-note">
      {isOwnerOnly ? t('lobby.ownerStarts', { name: salon.owner.displayName }) : t('lobby.remoteStarts')}
    </p>
  )
}
