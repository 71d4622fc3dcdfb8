import type { LocaleCode } from '@kelva/contract/records'
import { api } from '../../../core/server/api'
import { knownPublicConfig, readPublicConfig } from '../../../core/server/publicConfig'

export const GIF_LIMITS = { pageSize: 24, queryLength: 100 } as const

export interface GifResult {
  id: string
  title: string
  previewUrl: string
  /** The width of the preview, when it is known. */
  width?: number
  height?: number
  /** Sent as the message. */
  url: string
}

/** GIFs that fit the words; without words, the ones that are popular now. */
export async function fetchGifs(query: string, locale: LocaleCode, signal?: AbortSignal): Promise<GifResult[]> {
  const page = { locale, limit: GIF_LIMITS.pageSize }
  const { gifs } = await (query
    ? api.get<{ gifs: GifResult[] }>('/gifs/search', { query: { q: query, ...page }, signal })
    : api.get<{ gifs: GifResult[] }>('/gifs/trending', { query: page, signal }))
  return gifs
}

/** Whether the platform offers GIFs, or null without an answer. Asked without the session, which may be on its way. */
export async function fetchGifSwitch(isOutdated: boolean): Promise<boolean | null> {
  const read = isOutdated ? readPublicConfig : knownPublicConfig
  const config = await read<{ gifEnabled: boolean }>().catch(() => null)
  return config && config.gifEnabled === true
}
