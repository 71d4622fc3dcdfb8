import { defineConfig, devices } from '@playwright/test'
import { findChromium } from './scripts/prepare.mjs'

const chromium = findChromium()

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  workers: process.env.CI ? 6 : '60%',
  timeout: 30_000,
  expect: { timeout: 7_000 },
  reporter: 'line',
  use: {
    ...devices['Desktop Chrome'],
    locale: 'tr-TR',
    timezoneId: 'Europe/Istanbul',
    // Waits for things to stand still would otherwise go on as long as the motions.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: {
      ...(chromium && { executablePath: chromium }),
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'],
    },
    trace: 'retain-on-failure',
    screenshot: 'only-on-failure',
  },
})
