/** The user's presence from this computer: the running game, and whether anybody is there. */

import { GatewayOp } from '@kelva/contract/protocol'
import type { UserSettings } from '@kelva/contract/userSettings'
import { useSessionStore } from '../../core/account/session'
import { gateway } from '../../core/gateway/gateway'
import { desktopBridge } from '../../core/host/config'
import { useGatewayStore } from '../../core/realtime/store'
import { useVoiceSessionStore } from '../../core/voice/session'
import { useDesktopGame } from './hostState'

const MAX_NAME = 128

let isIdle = false
let sent = ''

export const showsActivity = (settings: UserSettings | null): boolean => settings?.privacy?.showActivity !== false

function activities() {
  const { game } = useDesktopGame.getState()
  if (!game || !showsActivity(useGatewayStore.getState().settings)) return []
  const type = useVoiceSessionStore.getState().sharing ? 'streaming' : 'playing'
  return [{ type, name: game.name.slice(0, MAX_NAME), startedAt: game.startedAt }]
}

/** Sends changes to the gateway, or everything when forced: a new connection knows nothing of the old one. */
export function sendDesktopPresence(force = false): void {
  if (!desktopBridge || useSessionStore.getState().status !== 'authenticated') return
  const presence = { idle: isIdle, activities: activities() }
  const text = JSON.stringify(presence)
  if (text === sent && !force) return
  sent = text
  gateway.send(GatewayOp.PRESENCE_UPDATE, presence)
}

export function setDesktopIdle(idle: boolean): void {
  isIdle = idle
  sendDesktopPresence()
}

/** After a sign-out, so that the next session begins with a full report. */
export function forgetDesktopPresence(): void {
  sent = ''
}
