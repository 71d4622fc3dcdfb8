/** The channels of the browser, grouped by category and filtered by the typed text. */

import type { Channel } from '@kelva/contract/records'
import { toLowerTr } from '@kelva/shared/folding'
import type { ChannelTree } from '../../../core/realtime/channels'

export interface ChannelGroup {
  /** The category's id, or `root` for the channels without one. */
  id: string
  name: string | null
  channels: readonly Channel[]
}

/** Groups without a match are left out. */
export function channelGroups({ loose, categories }: ChannelTree, text: string): ChannelGroup[] {
  const query = toLowerTr(text.trim())
  const matching = (channels: readonly Channel[]) =>
    channels.filter(({ name, topic }) => [name, topic].some((words) => toLowerTr(words ?? '').includes(query)))
  return [
    { id: 'root', name: null, channels: matching(loose) },
    ...categories.map(({ category, channels }) => ({
      id: category.id,
      name: category.name,
      channels: matching(channels),
    })),
  ].filter((group) => group.channels.length > 0)
}
