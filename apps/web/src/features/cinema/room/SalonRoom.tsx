/*
 * Puts the room together once the store holds the right salon and its playback. OpenRoom creates
 * one player and hands it to the header, the stage, the controls, the chat and the lobby, so all
 * of them follow the same film. It also starts the background duties and keeps the state of the
 * chat and the dialogs. On a phone the chat shares tabs with the seats; elsewhere it stands in an
 * aside.
 */
import type { Salon } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { darkTheme } from '@kelva/tokens/themes'
import { Tabs, useBreakpoint, useTheme } from '@kelva/ui'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { useAside } from '../../../core/frame/layoutState'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { ShellAside } from '../../../shell/ShellAside'
import { channelPath } from '../channelPath'
import { PlaybackControls } from '../controls/PlaybackControls'
import { SalonLobby } from '../lobby/SalonLobby'
import { SwitchToScreenDialog } from '../ownFiles/SwitchToScreenDialog'
import { type SalonPlayer, useSalonPlayer } from '../players/useSalonPlayer'
import type { SalonListeners } from '../salonFrames'
import { useSalonStore } from '../salonStore'
import { salonTitle } from '../salonTexts'
import { SalonSeats } from '../seats/SalonSeats'
import { ShowingSeats } from '../seats/ShowingSeats'
import { SalonStage } from '../stage/SalonStage'
import { usePlaybackStatus } from '../usePlaybackStatus'
import { SalonChat } from './SalonChat'
import { SalonHeader } from './SalonHeader'
import { SalonReportDialog } from './SalonReportDialog'
import { useRoomDuties } from './useRoomDuties'
import './room.css'

const SalonSettings = lazyComponent(() => import('../settings/SalonSettings').then((module) => module.default))

interface SalonRoomProps {
  salonId: Snowflake
  /** Called with the complete salon after a gap in the events. */
  onView: SalonListeners['onView']
  /** Called when the user gives up their seat; the room then closes itself. */
  onLeave: () => void
}

/** The inside of a salon, for its members. */
export function SalonRoom({ salonId, ...on }: SalonRoomProps) {
  const salon = useSalonStore((state) => state.salon)
  // Selecting a boolean instead of the playback itself spares a render for each new state of the
  // film.
  const hasPlayback = useSalonStore((state) => state.playback !== null)
  // The store may hold another salon or none, and then nothing is drawn. OpenRoom can therefore
  // rely on both values, and its effects end when either goes away.
  return salon?.id === salonId && hasPlayback && <OpenRoom salon={salon} {...on} />
}

function OpenRoom({ salon, onView, onLeave }: Omit<SalonRoomProps, 'salonId'> & { salon: Salon }) {
  const { t } = useI18nNamespace('cinema')
  const navigate = useNavigate()
  const { resolved: theme } = useTheme()
  const isPhone = useBreakpoint() === 'mobile'
  const isOwner = useSalonStore((state) => state.me.owner)
  // People come and go; the room renders again only when that changes its title.
  const title = useSalonStore((state) => salonTitle(t, salon, state.members))
  // Call this once per room: the parts below take the player as a prop instead of making their
  // own.
  const salonPlayer = useSalonPlayer(salon, true, t('stage.playerTitle', { title }))
  useRoomDuties(salon, onView)

  const [isChatOpen, setIsChatOpen] = useState(true)
  const chat = useAside(isChatOpen, setIsChatOpen, 'desktop')
  // One value for both dialogs means that at most one is open. Null unmounts them, so the report
  // starts empty the next time.
  const [dialog, setDialog] = useState<'settings' | 'report' | null>(null)
  // Ignores the boolean that onOpenChange passes, so any call closes the dialog.
  const closeDialog = () => setDialog(null)
  const seats = salon.type === 'community' ? <ShowingSeats /> : <SalonSeats />

  function leave() {
    onLeave()
    // The path comes from the salon of this render, so it can still be built if onLeave has
    // already emptied the store.
    void navigate(channelPath(salon))
  }

  // The chat is mounted in one place only: in the tabs on a phone, otherwise in the aside. The
  // header's chat button is left out on a phone and while the aside is open.
  return (
    <>
      <main
        className="qv-panel qv-panel--content qv-main cin-room"
        aria-label={title}
        // A cinema is dark, whatever the theme of the application.
        data-theme={darkTheme(theme)}
      >
        <SalonHeader
          salon={salon}
          title={title}
          salonPlayer={salonPlayer}
          onSettings={() => setDialog('settings')}
          onReport={() => setDialog('report')}
          onLeave={leave}
          onOpenChat={isPhone || chat.open ? undefined : () => chat.setOpen(true)}
        />
        <Inside salonPlayer={salonPlayer} title={title}>
          <SalonStage salonPlayer={salonPlayer} title={title} />
          <PlaybackControls salonPlayer={salonPlayer} />
          {isPhone ? <PhoneTabs salon={salon} title={title} salonPlayer={salonPlayer} seats={seats} /> : seats}
        </Inside>
      </main>
      {!isPhone && (
        <ShellAside
          open={chat.open}
          onOpenChange={chat.setOpen}
          label={t(salon.type === 'community' ? 'showing.chatTitle' : 'chat.title')}
          minInline="desktop"
          sheetSize="full"
          ownHeader
        >
          <SalonChat salon={salon} title={title} salonPlayer={salonPlayer} onClose={() => chat.setOpen(false)} />
        </ShellAside>
      )}
      {dialog === 'report' && <SalonReportDialog salonId={salon.id} open onOpenChange={closeDialog} />}
      {dialog === 'settings' && <SalonSettings open onOpenChange={closeDialog} />}
      {isOwner && <SwitchToScreenDialog />}
    </>
  )
}

interface InsideProps {
  salonPlayer: SalonPlayer
  title: string
  children: ReactNode
}

/** The hall. The lobby covers it until the film begins. */
function Inside({ children, ...lobby }: InsideProps) {
  const isInLobby = usePlaybackStatus() === 'lobby'
  const hall = useRef<HTMLDivElement>(null)
  // The returned cleanup does the work: it runs after the render in which isInLobby turned false,
  // when the hall is no longer inert and can take focus. The browser moves the focus to the body
  // when the focused element is removed, so a member who is typing in the chat keeps theirs. If
  // the whole room unmounts, hall.current is null and nothing happens.
  useEffect(() => {
    if (!isInLobby) return
    return () => {
      // When the lobby disappears with its focused button, the film gets the focus.
      if (document.activeElement === document.body) hall.current?.focus({ preventScroll: true })
    }
  }, [isInLobby])
  // The hall stays mounted below the lobby, so the stage and its player need not start anew when
  // the film begins. Until then inert keeps clicks and the keyboard out of it; the negative
  // tabIndex lets code focus the hall without adding a tab stop.
  return (
    <div className="cin-inside">
      <div ref={hall} className="cin-hall" tabIndex={-1} inert={isInLobby}>
        {children}
      </div>
      {isInLobby && <SalonLobby {...lobby} />}
    </div>
  )
}

interface PhoneTabsProps {
  salon: Salon
  title: string
  salonPlayer: SalonPlayer
  seats: ReactNode
}

/** Shown below the film, where there is no room for both. */
function PhoneTabs({ seats, ...chat }: PhoneTabsProps) {
  const { t } = useI18nNamespace('cinema')
  // Only the chosen panel is mounted, so changing tabs discards the component state of the other
  // one.
  const [tab, setTab] = useState<'chat' | 'people'>('chat')
  return (
    <div className="cin-tabs">
      <Tabs
        idPrefix="cinema"
        value={tab}
        onValueChange={setTab}
        items={[
          { value: 'chat', label: t('tabs.chat') },
          { value: 'people', label: t('tabs.people') },
        ]}
      />
      <div role="tabpanel" id={`cinema-panel-${tab}`} aria-labelledby={`cinema-tab-${tab}`} className="cin-tab-panel">
        {tab === 'chat' ? <SalonChat {...chat} /> : seats}
      </div>
    </div>
  )
}
