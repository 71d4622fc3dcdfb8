import { QueryClient } from '@tanstack/react-query'
import { onAccountChange } from '../account/accountReset'
import { useSessionStore } from '../account/session'
import { ApiError } from './api'

const FRESH_MS = 30_000
const KEPT_UNUSED_MS = 10 * 60_000
const RETRIES = 2

const isRefusal = (error: unknown) => error instanceof ApiError && error.status >= 400 && error.status < 500

/** The one cache of server data. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: FRESH_MS,
      gcTime: KEPT_UNUSED_MS,
      refetchOnWindowFocus: false,
      retry: (failures, error) => !isRefusal(error) && failures < RETRIES,
    },
    mutations: { retry: false },
  },
})

onAccountChange(() => queryClient.clear())

// An invitation, for example, says something else to a member than to a visitor who has not signed in yet.
useSessionStore.subscribe((state, previous) => {
  if (previous.status === 'anonymous' && state.status === 'authenticated') queryClient.getQueryCache().clear()
})
