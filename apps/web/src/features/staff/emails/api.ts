import type { LocaleCode } from '@kelva/contract/records'
import type { EmailPreview, EmailTemplates } from '@kelva/contract/staff/announcements'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

/** Templates change only with releases of the platform. */
const FRESH_MS = 5 * 60_000

export const useStaffEmails = () =>
  useQuery({
    queryKey: staffQueryKeys.emails,
    queryFn: ({ signal }) => api.get<EmailTemplates>('/staff/emails', { signal }),
    staleTime: FRESH_MS,
  })

export const useEmailPreview = (name: string | undefined, locale: LocaleCode) =>
  useQuery({
    queryKey: staffQueryKeys.emailPreview(name ?? '', locale),
    queryFn: ({ signal }) =>
      api.get<EmailPreview>(path`/staff/emails/${name ?? ''}/preview`, { signal, query: { locale } }),
    staleTime: FRESH_MS,
    enabled: Boolean(name),
  })

export const sendTestEmail = (name: string, locale: LocaleCode) =>
  api.post<{ to: string }>(path`/staff/emails/${name}/test`, { locale })
