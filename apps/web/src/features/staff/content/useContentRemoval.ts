import { useCallback } from 'react'
import { api } from '../../../core/server/api'
import { useStaffI18n, useStaffWrite } from '../kit'
import { staffContentKeys } from './api'

/** Returns the function that removes something, or clears a part of it, for everybody. */
export function useContentRemoval() {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  return useCallback(
    (path: string, body: { reason: string; grantId?: string; fields?: readonly string[] }) =>
      write(() => api.post(path, body), {
        done: t('content.removedToast'),
        refresh: [staffContentKeys.all],
        isAudited: true,
      }),
    [t, write],
  )
}
