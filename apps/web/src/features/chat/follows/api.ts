import type { Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

/** The channels that get the announcements of a channel. */
export const fetchFollowers = (sourceId: Snowflake) =>
  api.get<{ followers: { channelId: Snowflake }[] }>(path`/channels/${sourceId}/followers`)

/** From now on, what is published in the source arrives in the target too. */
export const followChannel = (sourceId: Snowflake, targetId: Snowflake) =>
  api.post(path`/channels/${sourceId}/followers`, { webhookChannelId: targetId })
