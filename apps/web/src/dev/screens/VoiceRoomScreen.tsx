/*
 * Composes a still picture of a voice room from the window frame, the rail, the channel sidebar
 * and a content panel. Who is present is told twice: VOICE gives the sidebar identifiers, while
 * the tiles take person objects with flags of their own. Neither is derived from the other, so a
 * change to one needs the same change in the other.
 */
import { Badge, Button, CallDock, IconButton, StageBar, Topbar, VoiceTile } from '@kelva/ui'
import { SAMPLE_COMMUNITIES } from '../sample/communities'
import { doNothing } from '../sample/doNothing'
import { people, SAMPLE_ME } from '../sample/people'
import { SAMPLE_STREAM, STREAM_TILE } from '../sample/stream'
import { ScreenChannelSidebar, type ScreenVoice } from './ScreenChannelSidebar'
import { ScreenFrame, ScreenRail } from './ScreenFrame'
import { ScreenPanel } from './ScreenPanel'
import './voiceRoom.css'

/**
 * Must equal the name of a voice channel in SAMPLE_SIDEBAR, since the sidebar marks no channel for
 * a room that it does not know. It also titles the top bar and labels the panel.
 */
const ROOM = 'Oyun Odası'
const { pirel, nuve, tiko, ferin, obel } = people

/**
 * Six people, the viewer last, which matches the participant count written out in the top bar. The
 * muted and deafened entries agree with the flags on the tiles of tiko and obel.
 */
const VOICE: ScreenVoice = {
  room: ROOM,
  users: [pirel, nuve, tiko, ferin, obel, SAMPLE_ME].map(({ id }) => id),
  speaking: nuve.id,
  muted: [tiko.id],
  deafened: [obel.id],
  sharing: false,
}

/** A voice room in which somebody shares their screen. */
export function VoiceRoomScreen() {
  // One identifier serves as active community and as voice community, so the rail shows the viewer
  // in a room of the community that is open.
  const { id } = SAMPLE_COMMUNITIES[0]!
  return (
    <ScreenFrame>
      <ScreenRail active={id} voiceIn={id} />
      <ScreenChannelSidebar voice={VOICE} collapsed={['HOŞ GELDİN', 'SOHBET']} />
      <ScreenPanel aria-label={ROOM} className="screen-room">
        <Topbar
          icon="voice-channel"
          title={ROOM}
          description="Pixel World · 6 katılımcı · Sesli oda"
          actions={
            <>
              <Badge tone="success" icon="check">
                Uçtan uca şifreli
              </Badge>
              <span style={{ width: 8 }} />
              <Button size="sm" variant="secondary" icon="invite">
                Davet et
              </Button>
              <IconButton icon="chat" label="Oda sohbeti" />
              <IconButton icon="grid" label="Düzen" active />
              <IconButton icon="settings" label="Oda ayarları" />
            </>
          }
        />
        <div className="screen-room-body">
          <div className="qv-stagegrid">
            <VoiceTile {...STREAM_TILE} className="qv-span-2x2" />
            <VoiceTile person={nuve} speaking />
            <VoiceTile person={ferin} camera />
            <VoiceTile person={tiko} muted />
            <VoiceTile person={obel} muted deafened />
            <VoiceTile
              person={SAMPLE_ME}
              label={`${SAMPLE_ME.name} (sen)`}
              hover
              onFocus={doNothing}
              onMore={doNothing}
            />
          </div>
          <StageBar {...SAMPLE_STREAM} viewers={5} elapsed="01:12:44" quality="1080p" fps="60" volume={70} />
        </div>
        <div className="qv-dock-float">
          <CallDock />
        </div>
      </ScreenPanel>
    </ScreenFrame>
  )
}
