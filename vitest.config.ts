import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

const FOLDERS = '{apps,design-system,packages,sandbox}/**'

export default defineConfig({
  define: { __BUILD_COMMIT__: JSON.stringify('test'), __BUILT_AT__: 0 },
  plugins: [react()],
  test: {
    environment: 'happy-dom',
    restoreMocks: true,
    css: false,
    // A busy machine is no fault.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    projects: [
      { extends: true, test: { name: 'rules', include: [`${FOLDERS}/*.test.ts`], setupFiles: ['./vitest.setup.ts'] } },
      {
        extends: true,
        test: {
          name: 'screens',
          include: [`${FOLDERS}/*.test.tsx`],
          setupFiles: ['./vitest.setup.ts', './vitest.screens.ts'],
        },
      },
    ],
  },
})
