import { fileURLToPath } from 'node:url'
import { defineConfig, devices } from '@playwright/test'
import { findChromium } from './scripts/prepare.mjs'

const chromium = findChromium()

// Journeys whose browsers send each other sound and video. With too many at once, nothing arrives in time.
const MEDIA = /(calls|cinema|desktopVoice|interruptions|media|microphone|recordings|rooms|salon|voicePanels)\.spec/

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  workers: process.env.CI ? '75%' : '60%',
  projects: [
    { name: 'media', testMatch: MEDIA, workers: 2 },
    { name: 'journeys', testIgnore: MEDIA },
  ],
  // Journeys with several browsers and real media may meet a machine that is busy elsewhere; the report tells of them.
  retries: process.env.CI ? 1 : 0,
  // Long enough for a machine that has other things to do; a journey that passes takes a few seconds.
  timeout: 60_000,
  expect: { timeout: 30_000 },
  reporter: 'line',
  use: {
    ...devices['Desktop Chrome'],
    locale: 'tr-TR',
    timezoneId: 'Europe/Istanbul',
    // Otherwise waiting for an element to stop moving would take as long as its animation.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: {
      ...(chromium && { executablePath: chromium }),
      args: [
        ...['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'],
        // A slow camera, since encoding is dear, a screen to share, and somebody who says "a, a, a" into the microphone:
        // the browser's own beep would pass for noise. All of them are allowed.
        ...['--use-fake-device-for-media-stream=fps=5', '--use-fake-ui-for-media-stream'],
        `--use-file-for-fake-audio-capture=${fileURLToPath(new URL('e2e/voice.wav', import.meta.url))}`,
      ],
    },
    // A video of every journey would cost more than the journey, and the trace contains the page. Even the trace takes
    // a tenth of the time, so where failures are tried again only the second try has one.
    trace: { mode: process.env.CI ? 'on-first-retry' : 'retain-on-failure', screenshots: false },
    screenshot: 'only-on-failure',
  },
})
