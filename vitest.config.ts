import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  define: { __BUILD_COMMIT__: JSON.stringify('test') },
  plugins: [react()],
  test: {
    include: ['{apps,design-system,packages,sandbox}/**/*.test.{ts,tsx}'],
    environment: 'happy-dom',
    setupFiles: ['./vitest.setup.ts'],
    restoreMocks: true,
    css: false,
  },
})
