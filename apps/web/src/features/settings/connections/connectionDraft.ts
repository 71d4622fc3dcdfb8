import { type ConnectionProvider, connectionSchema, isConnectionUrlAllowed } from '@kelva/contract/connections'

/** The fields as typed. */
export interface ConnectionFormValues {
  handle: string
  url: string
  showOnProfile: boolean
}

export interface ConnectionBody {
  handle: string
  /** Without one, the server creates an address from the handle. */
  url?: string
  showOnProfile: boolean
}

/**
 * The stored address, while it still fits: one that ends with the old handle leads to the old account. Without it, the
 * server creates a new one.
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
