// Named here, so that the chunk loaded after start-up holds only what monitoring uses of its large library.
export { captureException, init } from '@sentry/browser'
