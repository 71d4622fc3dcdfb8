import { DEFAULT_TIME_ZONE } from '@kelva/contract/userSettings'
import { api } from '../core/server/api'
import { deviceTimeZone } from '../core/texts/timeZone'

/** New accounts have the Turkish time zone. Never rejects: the settings offer the device's own zone, too. */
export async function adoptDeviceTimeZone(): Promise<void> {
  const timezone = deviceTimeZone()
  if (timezone === DEFAULT_TIME_ZONE) return
  await api.patch('/users/@me/settings', { timezone }, { keepalive: true }).catch(() => {})
}
