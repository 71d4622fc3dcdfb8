/** Private calls: who is rung, who has come, and when a call is over. */
import type { PrivateCall, Snowflake } from '@kelva/contract/records'
import type { Platform } from '../platform'
import { markRead, messageChanged, postMessage } from '../posting'
import type { MessageState } from '../state'
import { callView, unreadMessages } from '../views'

/** How long people are rung; a call that nobody has answered by then is over. */
const RINGING_MS = 45_000

interface RunningCall {
  ringing?: ReturnType<typeof setTimeout>
  /** The line in the conversation that tells of the call. */
  message: MessageState
  /** Whether somebody has been in the room; only then can the call end because nobody is left. */
  isEntered: boolean
}

export class Calls {
  private readonly running = new Map<Snowflake, RunningCall>()

  constructor(private readonly platform: Platform) {}

  /** Rings people. A running call continues, and a person who starts it again is no longer rung. */
  start(channelId: Snowflake, startedBy: Snowflake, ring: Snowflake[], video: boolean): PrivateCall {
    const { world } = this.platform
    const current = world.calls.get(channelId)
    if (current) {
      this.stopRinging(current, startedBy)
      return callView(world, current)
    }
    const call: PrivateCall = {
      id: world.newId(),
      channelId,
      startedBy,
      ringing: ring,
      voiceStates: [],
      answeredAt: null,
      // Private calls are encrypted end to end; not even the platform can listen.
      e2ee: true,
      video,
    }
    world.calls.set(channelId, call)
    const message = postMessage(this.platform, channelId, startedBy, { type: 'SYSTEM_CALL', meta: { kind: 'started' } })
    this.running.set(channelId, { message, isEntered: false })
    this.platform.toPlace(channelId, 'CALL_CREATE', callView(world, call))
    this.ringFor(channelId)
    return callView(world, call)
  }

  accept(call: PrivateCall, userId: Snowflake) {
    this.stopRinging(call, userId)
    // A person who accepts late still needs a moment to join the room.
    this.ringFor(call.channelId)
  }

  decline(call: PrivateCall, userId: Snowflake) {
    this.stopRinging(call, userId)
    // Whoever hangs up before they had a place in the room has none to leave.
    const isGivenUp = call.startedBy === userId && !this.running.get(call.channelId)?.isEntered
    if (isGivenUp || (!call.answeredAt && !call.ringing.length)) this.end(call.channelId)
  }

  /** Somebody has left the conversation or was removed, so they also leave its call. */
  leaveConversation(channelId: Snowflake, userId: Snowflake, reason: 'left' | 'removed') {
    const { voice, world } = this.platform
    if (voice.stateOf(userId)?.channelId === channelId) voice.end(userId, reason)
    const call = world.calls.get(channelId)
    if (call) this.decline(call, userId)
  }

  /** People came to the call or left it. */
  voiceChanged(channelId: Snowflake) {
    const call = this.platform.world.calls.get(channelId)
    const running = this.running.get(channelId)
    if (!call || !running) return
    const present = this.platform.voice.statesIn(channelId).map((state) => state.userId)
    if (!present.length && running.isEntered) return this.end(channelId)
    running.isEntered ||= present.length > 0
    for (const userId of present) this.readBeginning(running.message, userId)
    call.ringing = call.ringing.filter((userId) => !present.includes(userId))
    if (present.length > 1) call.answeredAt ??= this.platform.world.iso()
    this.tell(call)
  }

  end(channelId: Snowflake) {
    const { world } = this.platform
    const call = world.calls.get(channelId)
    const running = this.running.get(channelId)
    if (!call) return
    clearTimeout(running?.ringing)
    this.running.delete(channelId)
    world.calls.delete(channelId)
    this.platform.voice.endRoom(channelId, 'call_ended')
    this.platform.toPlace(channelId, 'CALL_DELETE', { channelId })
    if (!running) return
    const { answeredAt } = call
    running.message.meta = answeredAt
      ? { kind: 'ended', durationSec: Math.round((this.platform.now() - Date.parse(answeredAt)) / 1000) }
      : { kind: 'missed' }
    messageChanged(this.platform, running.message, 'meta')
  }

  reset() {
    for (const { ringing } of this.running.values()) clearTimeout(ringing)
    this.running.clear()
  }

  private ringFor(channelId: Snowflake) {
    const running = this.running.get(channelId)
    if (!running) return
    clearTimeout(running.ringing)
    running.ringing = setTimeout(() => {
      const call = this.platform.world.calls.get(channelId)
      if (!call?.answeredAt) return this.end(channelId)
      call.ringing = []
      this.tell(call)
    }, RINGING_MS)
    running.ringing.unref()
  }

  /** Whoever is in a call knows that it has begun. */
  private readBeginning({ id, channelId }: MessageState, userId: Snowflake) {
    const { world } = this.platform
    const unread = unreadMessages(world, this.platform.account(userId), channelId)
    if (unread.length !== 1 || unread[0]?.id !== id) return
    this.platform.toUser(userId, 'MESSAGE_ACK', markRead(world, userId, channelId, id))
  }

  private stopRinging(call: PrivateCall, userId: Snowflake) {
    if (!call.ringing.includes(userId)) return
    call.ringing = call.ringing.filter((other) => other !== userId)
    this.tell(call)
  }

  private tell(call: PrivateCall) {
    this.platform.toPlace(call.channelId, 'CALL_UPDATE', callView(this.platform.world, call))
  }
}
