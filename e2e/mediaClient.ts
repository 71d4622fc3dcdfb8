/** People in voice rooms without the application: the plain media client, and what arrives there. */
import type { Browser, Page } from '@playwright/test'
import type { Room } from 'livekit-client'
import { SAMPLE_PASSWORD } from '../sandbox/src/index'

/** Longer than the pauses between syllables. */
export const LISTEN_MS = 300

declare global {
  interface Window {
    LivekitClient: typeof import('livekit-client')
    room: Room
  }
}

/** Somebody in a voice room with nothing but the media client. */
export async function sitDown(browser: Browser, url: string, login: string, channelId: string): Promise<Page> {
  const page = await browser.newPage()
  // Any address of the platform without the application.
  await page.goto(`${url}/api/v1/config/public`)
  await page.addScriptTag({ path: 'node_modules/livekit-client/dist/livekit-client.umd.js' })
  await page.evaluate(
    async ({ login, password, channelId }) => {
      const post = async (path: string, body: unknown, token = '') => {
        const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` }
        const answer = await fetch(`/api/v1${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
        if (!answer.ok) throw new Error(await answer.text())
        return answer.json()
      }
      const { accessToken } = await post('/auth/login', { login, password, platform: 'web' })
      const { url, token } = await post('/voice/join', { channelId }, accessToken)
      const room = new window.LivekitClient.Room()
      room.on('trackSubscribed', (track) => document.body.append(track.attach()))
      await room.connect(url, token)
      window.room = room
    },
    { login, password: SAMPLE_PASSWORD, channelId },
  )
  return page
}

/** What is received from the others: volume, picture size and frames, and the number of cameras and screens. */
export const received = (page: Page) =>
  page.evaluate(async () => {
    const sum = { energy: 0, width: 0, frames: 0, videos: 0 }
    for (const participant of window.room.remoteParticipants.values()) {
      for (const { track } of participant.trackPublications.values()) {
        for (const stats of (await track?.getRTCStatsReport())?.values() ?? []) {
          if (stats.type !== 'inbound-rtp') continue
          sum.energy += stats.totalAudioEnergy ?? 0
          sum.frames += stats.framesDecoded ?? 0
          if (stats.framesDecoded > 0) sum.videos += 1
          sum.width = Math.max(sum.width, document.querySelector('video')?.videoWidth ?? 0)
        }
      }
    }
    return sum
  })

/** Whether anything but silence arrives now. */
export async function hears(listener: Page): Promise<boolean> {
  const { energy } = await received(listener)
  await listener.waitForTimeout(LISTEN_MS)
  return (await received(listener)).energy - energy > 0.0001
}
