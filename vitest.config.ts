import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

// Dates in tests read the same on every developer's machine.
process.env.TZ = 'Europe/Istanbul'

const FOLDERS = '{apps,design-system,packages,sandbox}/**'

// These need a process of their own: only there can they change the time zone, count turns or make files.
const APART = ['timeZones.test.ts', 'userSettings.test.tsx', 'chatStories.test.tsx'].map((name) => `${FOLDERS}/${name}`)

// Code that runs without a browser is tested without one, since creating one takes longer than most of these tests.
const PAGELESS = ['{sandbox,apps/desktop}/**/*.test.ts']

export default defineConfig({
  define: { __BUILD_COMMIT__: JSON.stringify('test'), __BUILT_AT__: 0 },
  plugins: [react()],
  test: {
    environment: 'happy-dom',
    // Each file gets a page of its own, but not a thread, which would have to load all of happy-dom again.
    pool: 'vmThreads',
    restoreMocks: true,
    css: false,
    // A slow machine must not fail a test.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'rules',
          include: [`${FOLDERS}/*.test.ts`],
          exclude: ['**/node_modules/**', ...APART, ...PAGELESS],
          setupFiles: ['./vitest.setup.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'pageless',
          include: PAGELESS,
          exclude: ['**/node_modules/**', ...APART],
          environment: 'node',
          pool: 'threads',
          setupFiles: ['./vitest.setup.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'apart',
          include: APART,
          pool: 'forks',
          setupFiles: ['./vitest.setup.ts', './vitest.screens.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'screens',
          include: [`${FOLDERS}/*.test.tsx`],
          exclude: ['**/node_modules/**', ...APART],
          setupFiles: ['./vitest.setup.ts', './vitest.screens.ts'],
        },
      },
    ],
  },
})
