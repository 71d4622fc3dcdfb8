/** Recording voice channels, and playing what was recorded. */
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { Readable } from 'node:stream'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { RecordingLinkRequest, RecordingListQuery, StartRecordingRequest } from '@kelva/contract/voiceRequests'
import { body, type Family, me, param, query } from '../http'
import { missingPermission, unknown } from '../refusals'
import { allows, channelRights, isClosedByAge, requireCommunity, requirePlace } from '../rights'
import type { RecordingState } from '../state'
import { recordingView } from '../views'
import { VOICE_CHANNEL_TYPES } from '../voice/voice'

export const recordings: Family = (app, platform) => {
  /** For those who may record or manage the channel; once it is gone, for those who may manage channels there. */
  const rightsIn = ({ channelId, communityId, startedBy }: RecordingState, userId: Snowflake) => {
    // Rights normally come from the channel. Once it is deleted, the recording still knows its
    // community, and the rights held there decide.
    const channel = platform.world.channels.get(channelId)
    const rights = channel
      ? channelRights(platform.world, channel, userId)
      : requireCommunity(platform.world, communityId, userId).rights
    const manages = allows(rights, 'MANAGE_CHANNELS')
    const mayHear = !isClosedByAge(platform.world, channelId, userId)
    // Managers may play without RECORD_VOICE, but the age limit stops them too. Having started a
    // recording does not count here: someone who lost the right since can still stop or delete it,
    // but not listen.
    return { isOwn: startedBy === userId, manages, mayPlay: mayHear && (manages || allows(rights, 'RECORD_VOICE')) }
  }
  const view = (recording: RecordingState, userId: Snowflake) => {
    const { isOwn, manages, mayPlay } = rightsIn(recording, userId)
    // These two flags have to match the conditions in the stop and delete routes, or clients would
    // offer actions that are then refused.
    return recordingView(platform.world, recording, { stop: isOwn || mayPlay, delete: isOwn || manages })
  }
  const find = (id: Snowflake, userId: Snowflake, isAllowed: (rights: ReturnType<typeof rightsIn>) => boolean) => {
    const recording = platform.world.recordings.get(id)
    // A recording that does not exist and one in a community the caller is not in get the same
    // refusal, so outsiders cannot tell them apart. Only members get as far as the permission
    // check.
    if (!recording || !platform.world.communities.get(recording.communityId)?.members.has(userId)) {
      throw unknown('RECORDING')
    }
    if (!isAllowed(rightsIn(recording, userId))) throw missingPermission('RECORD_VOICE')
    return recording
  }

  app.get('/communities/:id/recordings', (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId)
    const { channelId, before, limit } = query(c, RecordingListQuery)
    // Rights are worked out for each recording, since every channel may have its own. This happens
    // before paging, so hidden recordings neither shorten a page nor show up in `next`.
    const seen = platform.recordings
      .listOf(community.id)
      .filter((recording) => !channelId || recording.channelId === channelId)
      .filter((recording) => rightsIn(recording, userId).mayPlay)
    // Going on from the last id of a page works only while `listOf` gives the newest first:
    // `before` keeps the smaller ids.
    const rest = before ? seen.filter((recording) => compareIdStrings(recording.id, before) < 0) : seen
    const page = rest.slice(0, limit)
    return c.json({
      recordings: page.map((recording) => view(recording, userId)),
      next: rest.length > page.length ? page.at(-1)?.id : null,
    })
  })

  app.post('/channels/:id/recordings', async (c) => {
    const { id: userId } = me(c).user
    const { channel, community, thread } = requirePlace(platform.world, param(c, 'id'), userId, 'RECORD_VOICE')
    // Threads and channels without voice are refused as if the channel did not exist.
    if (!channel || !community || thread || !VOICE_CHANNEL_TYPES.includes(channel.type)) throw unknown('CHANNEL')
    const { mode } = await body(c, StartRecordingRequest)
    // Awaited before logging, so a start that fails leaves no entry in the community's log.
    await platform.recordings.start(channel, userId, mode)
    platform.log(community, userId, 'RECORDING_START', channel.id, { after: { mode } })
    return c.body(null, 204)
  })

  app.post('/recordings/:id/stop', (c) => {
    const { id: userId } = me(c).user
    const recording = find(param(c, 'id'), userId, ({ isOwn, mayPlay }) => isOwn || mayPlay)
    platform.recordings.stop(recording, 'manual')
    const community = platform.world.communities.get(recording.communityId)
    if (community) platform.log(community, userId, 'RECORDING_STOP', recording.channelId)
    return c.body(null, 204)
  })

  app.delete('/recordings/:id', (c) => {
    const { id: userId } = me(c).user
    const recording = find(param(c, 'id'), userId, ({ isOwn, manages }) => isOwn || manages)
    platform.recordings.delete(recording)
    // The deleted recording is still held here, so its community and channel can be read for the
    // log.
    const community = platform.world.communities.get(recording.communityId)
    if (community) platform.log(community, userId, 'RECORDING_DELETE', recording.channelId)
    return c.body(null, 204)
  })

  app.post('/recordings/:id/url', async (c) => {
    const recording = find(param(c, 'id'), me(c).user.id, ({ mayPlay }) => mayPlay)
    const { download } = await body(c, RecordingLinkRequest)
    // `linkTo` gives only the path, so the origin is put in front to make an address that a player
    // can open directly.
    return c.json({ url: platform.origin + platform.recordings.linkTo(recording, download) })
  })

  // Players fetch the file without a bearer token: the address itself is the permission.
  app.get('/recordings/files/:key', async (c) => {
    const { path, name, download, mode } = platform.recordings.fileOf(param(c, 'key'))
    const { size } = await stat(path)
    // Understands a single range with a start, such as `bytes=500-`. Other forms, like
    // `bytes=-500` or several ranges, do not match, leave `from` undefined and get the whole file
    // with status 200.
    const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('range') ?? '') ?? []
    const isPart = from !== undefined && Number(from) < size
    const start = isPart ? Number(from) : 0
    // `end` is inclusive. For a file of 1000 bytes, `bytes=200-499` sends 300 bytes,
    // `bytes=900-5000` is cut to 900-999 and sends 100, and an open end runs to byte 999.
    const end = isPart && to ? Math.min(Number(to), size - 1) : size - 1
    // The name is percent-encoded in the `filename*` form, because header values cannot carry
    // letters outside Latin-1 as they are.
    const headers = {
      'content-type': `${mode}/webm`,
      'content-disposition': `${download ? 'attachment' : 'inline'}; filename*=UTF-8''${encodeURIComponent(name)}`,
      'content-length': String(end - start + 1),
      'accept-ranges': 'bytes',
      'cache-control': 'private, no-store',
      ...(isPart && { 'content-range': `bytes ${start}-${end}/${size}` }),
    }
    // `createReadStream` also counts `end` as included, so the same two numbers fit the length
    // header. Streaming avoids loading the recording into memory.
    const stream = Readable.toWeb(createReadStream(path, { start, end })) as ReadableStream
    return c.body(stream, isPart ? 206 : 200, headers)
  })
}
