/** Voice rooms, stages and private calls. */

import type { Snowflake } from '@kelva/contract/records'
import {
  CallRequest,
  JoinVoiceRequest,
  LeaveVoiceRequest,
  StagePatch,
  VoiceStatePatch,
  VoiceTokenRequest,
} from '@kelva/contract/voiceRequests'
import { body, type Family, me, param } from '../http'
import { channelChanged } from '../posting'
import { conflict, forbidden, missingPermission, Refusal, unknown } from '../refusals'
import { allows, requirePlace } from '../rights'
import { requireFeature } from '../staff/settings'
import { channelView, messageRefusal } from '../views'

/**
 * Registers the voice routes on `app`. Handlers pass the caller's account or id to
 * `platform.voice` or `platform.calls`, while this file keeps the checks on place and rights.
 * Stage routes go through `enterStage`, then `onStage` where somebody's voice state matters;
 * answers to calls go through `requireCall`.
 */
export const voice: Family = (app, platform) => {
  app.post('/voice/join', async (c) => {
    const account = me(c)
    return c.json(platform.voice.join(account, c.get('signIn'), await body(c, JoinVoiceRequest)))
  })

  app.post('/voice/token', async (c) => {
    const account = me(c)
    const { channelId } = await body(c, VoiceTokenRequest)
    return c.json(platform.voice.refresh(account, channelId))
  })

  app.post('/voice/leave', async (c) => {
    const account = me(c)
    const { connectionId } = await body(c, LeaveVoiceRequest)
    platform.voice.leave(account.user.id, connectionId)
    return c.body(null, 204)
  })

  app.patch('/voice/state', async (c) => {
    const account = me(c)
    platform.voice.changeOwn(account.user.id, await body(c, VoiceStatePatch))
    return c.body(null, 204)
  })

  // ── Stages ──────────────────────────────────────────────────────────────────────────────────────────────────────

  const enterStage = (channelId: Snowflake, userId: Snowflake) => {
    const place = requirePlace(platform.world, channelId, userId)
    // A thread's place carries its parent as `channel`, so without the test on `thread` the id of
    // a thread under a stage would pass as the stage itself. Conversations have a null `channel`
    // and fail the first test.
    if (place.channel?.type !== 'STAGE' || place.thread) throw unknown('CHANNEL')
    const { rights } = place
    // `allows` wants every name it is given, so muting and moving count only together: somebody
    // with MUTE_MEMBERS alone does not lead, somebody with MANAGE_CHANNELS alone does.
    const leads = allows(rights, 'MANAGE_CHANNELS') || allows(rights, 'MUTE_MEMBERS', 'MOVE_MEMBERS')
    return { channel: place.channel, rights, leads }
  }

  const onStage = (channelId: Snowflake, userId: Snowflake) => {
    const state = platform.voice.stateOf(userId)
    // Somebody with no voice state at all ends here too, since undefined never equals a channel
    // id.
    if (state?.channelId !== channelId) throw conflict('Bu kişi sahnede değil.', 'not_in_channel')
    return state
  }

  app.patch('/voice/stage/:channelId', async (c) => {
    const { id: userId } = me(c).user
    const { channel, leads } = enterStage(param(c, 'channelId'), userId)
    if (!leads) throw missingPermission('MANAGE_CHANNELS')
    const { topic } = await body(c, StagePatch)
    // An empty topic is stored as null, so "no topic" has one form.
    channel.stageTopic = topic || null
    channelChanged(platform, channel.id)
    return c.json(channelView(platform.world, channel, userId))
  })

  app.post('/voice/stage/:channelId/request', (c) => {
    const { id: userId } = me(c).user
    const { channel, rights } = enterStage(param(c, 'channelId'), userId)
    if (!allows(rights, 'REQUEST_TO_SPEAK')) throw missingPermission('REQUEST_TO_SPEAK')
    const state = onStage(channel.id, userId)
    // Asking again keeps the first time, and so the person's turn by time of asking. Somebody who
    // may already speak has nothing to ask for; both cases still answer 204.
    if (state.suppress && !state.requestToSpeakAt) {
      platform.voice.change(userId, { requestToSpeakAt: platform.world.iso() })
    }
    return c.body(null, 204)
  })

  app.delete('/voice/stage/:channelId/request', (c) => {
    const { id: userId } = me(c).user
    const { channel } = enterStage(param(c, 'channelId'), userId)
    if (onStage(channel.id, userId).requestToSpeakAt) platform.voice.change(userId, { requestToSpeakAt: null })
    return c.body(null, 204)
  })

  /**
   * Listeners become speakers by a moderator's word, or by themselves while a showing has opened the microphones; speakers
   * may step down by themselves.
   */
  const seat = (suppress: boolean) => (channelId: Snowflake, userId: Snowflake, given: string) => {
    const targetId = given === '@me' ? userId : given
    const { channel, leads } = enterStage(channelId, userId)
    // Stepping down is open to everybody for themselves, stepping up only while the microphones
    // are open. Example: a listener who does not lead and names somebody else is refused even with
    // open microphones, because `targetId` differs from `userId`.
    const isFree = suppress || platform.cinema.hasOpenMics(channelId)
    if (!leads && !(isFree && targetId === userId)) throw missingPermission('MUTE_MEMBERS')
    // Nothing is changed or announced when the person already has the wanted seat. A missing
    // `suppress` counts as false, which means a speaker.
    if (Boolean(onStage(channel.id, targetId).suppress) === suppress) return
    // Somebody sent back to listening also loses camera and stream in the same change; a new
    // speaker's fields for these are left alone.
    const off = suppress ? { selfVideo: false, selfStream: false, streamStartedAt: null } : {}
    platform.voice.change(targetId, { suppress, requestToSpeakAt: null, ...off })
    // Comes after the change, so that the rights are looked at with the new seat in place.
    platform.voice.rightsChanged(targetId)
  }
  const [speak, listen] = [seat(false), seat(true)]

  app.post('/voice/stage/:channelId/speakers/:userId', (c) => {
    speak(param(c, 'channelId'), me(c).user.id, param(c, 'userId'))
    return c.body(null, 204)
  })
  app.delete('/voice/stage/:channelId/speakers/:userId', (c) => {
    listen(param(c, 'channelId'), me(c).user.id, param(c, 'userId'))
    return c.body(null, 204)
  })

  // ── Calls ───────────────────────────────────────────────────────────────────────────────────────────────────────

  app.post('/channels/:id/call', async (c) => {
    const { id: userId } = me(c).user
    requireFeature(platform.world, 'voice')
    const { conversation } = requirePlace(platform.world, param(c, 'id'), userId)
    if (!conversation) throw unknown('CHANNEL')
    // Members can still find a closed conversation, with reading rights only, so `requirePlace`
    // lets them through and the call has to be stopped here.
    if (conversation.isClosed) throw forbidden('Oda kapandı.')
    const { ring, video = false } = await body(c, CallRequest)
    // Without `ring` everybody but the caller is rung. With it the list only narrows the members:
    // in a conversation of A, B and C, A sending `[B, X]` rings B alone, as X is no member.
    const others = conversation.memberIds.filter(
      (memberId) => memberId !== userId && (ring?.includes(memberId) ?? true),
    )
    // Members of a team may call each other, whatever their settings say about strangers.
    const isTeam = conversation.arena === 'TEAM'
    // One person who may be written to is enough; the call is refused only if `messageRefusal`
    // objects to each of them. The test on length matters for teams, which skip the second test
    // and could otherwise start a call that rings nobody.
    if (!others.length || (!isTeam && others.every((memberId) => messageRefusal(platform.world, userId, memberId)))) {
      throw forbidden('Bu kişiyi arayamazsın.')
    }
    return c.json(platform.calls.start(conversation.id, userId, others, video))
  })

  // Checks access before looking for the call, so that outsiders get the answer for an unknown
  // channel and do not learn whether a call is going on. Calls are kept by the id of their
  // conversation, one at a time.
  const requireCall = (channelId: Snowflake, userId: Snowflake) => {
    requirePlace(platform.world, channelId, userId)
    const call = platform.world.calls.get(channelId)
    if (!call) throw new Refusal(404, 'UNKNOWN_CALL', 'Arama sona ermiş.')
    return call
  }
  app.post('/channels/:id/call/accept', (c) => {
    const { id: userId } = me(c).user
    platform.calls.accept(requireCall(param(c, 'id'), userId), userId)
    return c.body(null, 204)
  })
  app.post('/channels/:id/call/decline', (c) => {
    const { id: userId } = me(c).user
    platform.calls.decline(requireCall(param(c, 'id'), userId), userId)
    return c.body(null, 204)
  })
}
