import { expect, test } from 'vitest'
import { applySession, useSessionStore } from '../account/session'
import type { SessionPayload } from './api'
import { queryClient } from './queryClient'

const key = ['invite', 'kahve']
const signedIn = { accessToken: 'token', user: { id: '1' } } as SessionPayload

test('what a visitor has loaded is loaded again after signing in, and kept when only the token changes', () => {
  useSessionStore.getState().clear(false)
  queryClient.setQueryData(key, { member: false })
  applySession(signedIn)
  expect(queryClient.getQueryData(key)).toBeUndefined()
  queryClient.setQueryData(key, { member: true })
  useSessionStore.getState().setSession({ ...signedIn, accessToken: 'newer' })
  expect(queryClient.getQueryData(key)).toEqual({ member: true })
})
