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

/**
 * The stored address, for as long as it fits: one that ends with the former handle leads to the former account. Without it,
 * the server makes another.
 */
export function storedAddress({ handle, url }: { handle: string; url: string | null }, newHandle: string): string {
  const nameOf = (text: string) => text.trim().replace(/^@/, '').toLowerCase()
  const isOutdated =
    nameOf(newHandle) !== nameOf(handle) && url?.toLowerCase().replace(/\/$/, '').endsWith(nameOf(handle))
  return isOutdated ? '' : (url ?? '')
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
