/*
 * Shows the arena's lobby, a team's room or the not-found page by address, but only once the
 * platform's switch for the arena has been answered with something other than off.
 */
import { Route, Routes } from 'react-router'
import { ContentSkeleton } from '../../core/routes/placeholders'
import { useAnsweredSwitch, usePlatformConfig } from '../../core/server/platformConfig'
import { ShellNotFound } from '../../shell/ShellNotFound'
import { ArenaLobby } from './lobby/ArenaLobby'
import { TeamRoomPage } from './room/TeamRoomPage'

/** Everything below `/arena`, while the platform offers it. */
export function ArenaPage() {
  const arena = useAnsweredSwitch(usePlatformConfig((config) => config.features.arena))
  // Until the switch is answered a skeleton stands in, so that an arena that is on does not flash
  // as not found.
  if (arena === 'unknown') return <ContentSkeleton />
  if (arena === 'off') return <ShellNotFound />
  return (
    <Routes>
      <Route index element={<ArenaLobby />} />
      <Route path="team/:sessionId" element={<TeamRoomPage />} />
      <Route path="*" element={<ShellNotFound />} />
    </Routes>
  )
}
