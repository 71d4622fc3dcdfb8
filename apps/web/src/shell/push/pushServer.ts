/** The server's settings and data for push messages. */

import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { isAndroidApp, isPhoneApp } from '../../core/host/config'
import { api, path } from '../../core/server/api'
import { knownPublicConfig } from '../../core/server/publicConfig'

interface PublicPushConfig {
  push?: { publicKey: string } | null
  fcmPush?: boolean
  apnsPush?: boolean
}

export interface PushDevice {
  id: Snowflake
  /** May be empty. */
  deviceName: string
  lastUsedAt: IsoTime | null
  /** This device's own entry. */
  current: boolean
}

/** The platform's push services; null when it could not be reached, and the next call asks again. */
export const publicPushConfig = (): Promise<PublicPushConfig | null> =>
  knownPublicConfig<PublicPushConfig>().then(
    (offered) => offered ?? {},
    () => null,
  )

export const pushServerConfig = async (): Promise<{ publicKey: string } | null> =>
  (await publicPushConfig())?.push ?? null

/** Whether the server can reach the phone app that shows the page. */
export async function appServerOn(): Promise<boolean> {
  if (!isPhoneApp) return false
  const offered = await publicPushConfig()
  return (isAndroidApp ? offered?.fcmPush : offered?.apnsPush) === true
}

export const listPushDevices = () => api.get<PushDevice[]>('/users/@me/push-subscriptions')
export const removePushDevice = (id: Snowflake) => api.delete(path`/users/@me/push-subscriptions/${id}`)
/** Answered with status 429 when asked too often. */
export const sendTestPush = (id: Snowflake) => api.post(path`/users/@me/push-subscriptions/${id}/test`)
