import { type ConnectionProvider, connectionSchema, isConnectionUrlAllowed } from '@kelva/contract/connections'

/** The fields as typed. */
export interface ConnectionFormValues {
  handle: string
  url: string
  showOnProfile: boolean
}

export interface ConnectionBody {
  handle: string
  /** Without one, the server makes an address of the handle. */
  url?: string
  showOnProfile: boolean
}

export function checkConnectionDraft(
  provider: ConnectionProvider,
  { handle, url }: ConnectionFormValues,
): 'handleRequired' | 'urlInvalid' | undefined {
  if (!connectionSchema.shape.handle.safeParse(handle).success) return 'handleRequired'
  if (url.trim() !== '' && !isConnectionUrlAllowed(provider, url.trim())) return 'urlInvalid'
}

export function connectionBody({ handle, url, showOnProfile }: ConnectionFormValues): ConnectionBody {
  return { handle: handle.trim(), ...(url.trim() !== '' && { url: url.trim() }), showOnProfile }
}
