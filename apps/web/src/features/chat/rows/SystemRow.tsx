/*
 * Turns system messages into lines with an icon, a translated text and a time. `systemEventText`
 * and `groupDmSystemText` choose the key and icon from the message data without rendering; the row
 * components then resolve names, insert links and wrap the result in `EventLine`. Metadata is
 * loosely typed, so values are checked or replaced before they reach a text. An event without a
 * key falls back to the content of its message.
 */
import type { MessageRecord } from '@kelva/contract/records'
import { formatCalendarTime, type IconName, SystemMessage, useUiLocale, useUiText } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { ReactElement, ReactNode } from 'react'
import type { GroupDmSystemEvent } from '../../../core/people/conversations'
import { type TimeCase, timeCaseSuffix } from '../../../core/texts/caseEndings'
import { formatPlaybackTime } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { TaggedText } from '../../../core/texts/TaggedText'
import type { ChatActions } from '../view/chatActions'
import { type NameOf, useShownName } from './useShownName'

/**
 * Just the fields the lines read, so a caller does not need a complete message record.
 */
type EventMessage = Pick<MessageRecord, 'id' | 'type' | 'createdAt' | 'content' | 'meta' | 'reference'>

interface EventLineProps {
  message: EventMessage
  icon: IconName
  children: ReactNode
}

/** One event of a conversation, with its time. */
function EventLine({ message, icon, children }: EventLineProps) {
  const text = useUiText()
  const locale = useUiLocale()
  return (
    <SystemMessage
      id={`msg-${message.id}`}
      role="article"
      icon={icon}
      time={formatCalendarTime(new Date(message.createdAt), locale, text)}
    >
      {children}
    </SystemMessage>
  )
}

/** How long a call or recording lasted, in words. */
export function callDurationText(t: TFunction, seconds: number): string {
  // NaN becomes 0 through `|| 0`, and negative lengths are raised to 0. Rounding comes before the
  // comparison, so 59.6 seconds count as one minute, not as 60 seconds.
  const whole = Math.max(0, Math.round(seconds) || 0)
  if (whole < 60) return t('system.callSeconds', { count: whole })
  // Minutes are rounded, not cut off: 90 seconds give 2 minutes. 3570 seconds round to 60 minutes,
  // which passes the next check and reads as 1 hour and 0 minutes.
  const minutes = Math.round(whole / 60)
  if (minutes < 60) return t('system.callMinutes', { count: minutes })
  // Splits the rounded minutes, so 5400 seconds become 90 minutes and then 1 and 30.
  return t('system.callHours', { h: Math.floor(minutes / 60), m: minutes % 60 })
}

interface EventText {
  icon: IconName
  /** Key of its text; without one the message's own words are shown. */
  key?: string
  values?: Record<string, unknown>
}

/**
 * Metadata can hold anything, so a missing or non-numeric value counts as 0 and the text still has
 * a number to show.
 */
const numberOf = (value: unknown) => (typeof value === 'number' ? value : 0)

/** The text of a system message, before names and links are inserted. */
export function systemEventText(t: TFunction, { type, content, meta }: EventMessage): EventText {
  const { kind, durationSec, mode, name } = meta ?? {}
  switch (type) {
    case 'SYSTEM_JOIN':
      return { icon: 'invite', key: 'join' }
    case 'SYSTEM_PIN':
      return { icon: 'pin', key: 'pin' }
    case 'SYSTEM_THREAD_CREATED':
      // The name in the metadata comes first; the message's content stands in when that is not a
      // string.
      return { icon: 'thread', key: 'threadLink', values: { thread: typeof name === 'string' ? name : content } }
    case 'SYSTEM_ROLE':
      return { icon: 'roles', key: 'role' }
    case 'SYSTEM_EVENT_START':
      return { icon: 'calendar', key: 'event', values: { thread: content } }
    case 'SYSTEM_CALL': {
      if (kind === 'missed') return { icon: 'phone', key: 'callMissed' }
      // Any kind other than 'missed' and 'ended', also a missing one, is shown as a call without a
      // duration.
      if (kind !== 'ended') return { icon: 'phone', key: 'call' }
      return { icon: 'phone', key: 'callEnded', values: { duration: callDurationText(t, numberOf(durationSec)) } }
    }
    case 'SYSTEM_RECORDING': {
      // Only 'stopped' ends a recording. Other kinds read as a start, and a mode other than
      // 'video' gets the general text.
      if (kind !== 'stopped') {
        return { icon: 'voice', key: mode === 'video' ? 'recordingStartedVideo' : 'recordingStarted' }
      }
      return {
        icon: 'voice',
        key: 'recordingStopped',
        values: { duration: callDurationText(t, numberOf(durationSec)) },
      }
    }
    case 'SYSTEM_CINEMA':
      return cinemaEventText(meta ?? {})
    default:
      // A type without a case has no key, so `SystemRow` shows the content as it is.
      return { icon: 'info' }
  }
}

function cinemaEventText(meta: Record<string, unknown>): EventText {
  const { kind, total, actorId } = meta
  const ready = numberOf(meta.ready)
  // Time and ending are made from the same position, so that the suffix fits the digits it
  // follows. The caller picks the case that its sentence needs.
  const at = (position: unknown, timeCase: TimeCase) => ({
    time: formatPlaybackTime(numberOf(position)),
    sfx: timeCaseSuffix(numberOf(position), timeCase),
  })
  switch (kind) {
    case 'opened':
      return { icon: 'film', key: 'cinemaOpened' }
    case 'started':
      // The count is named unless everybody was ready: 2 of 3 gives `cinemaStarted`, 2 of 2
      // `cinemaStartedBoth` and 4 of 4 `cinemaStartedAll`. A missing or zero total also takes the
      // first text.
      if (!total || total !== ready) return { icon: 'film', key: 'cinemaStarted', values: { ready } }
      return { icon: 'film', key: total === 2 ? 'cinemaStartedBoth' : 'cinemaStartedAll' }
    case 'pause':
      return { icon: 'pause', key: 'cinemaPause', values: at(meta.positionMs, 'loc') }
    case 'play':
      return { icon: 'play', key: 'cinemaPlay' }
    case 'seek':
      return { icon: 'refresh', key: 'cinemaSeek', values: at(meta.toMs, 'dat') }
    case 'resumed':
      // With an actor the text names the position. Without one it depends on whether all were
      // ready.
      if (actorId) return { icon: 'play', key: 'cinemaResumedFrom', values: at(meta.positionMs, 'abl') }
      // The check for `total` matters because `ready` defaults to 0: a total of 0 would otherwise
      // equal it and pass as complete.
      return { icon: 'refresh', key: total && total === ready ? 'cinemaResumed' : 'cinemaResumedWithout' }
    case 'intermission':
      // Only null or undefined leads to 10; a stored 0 is kept.
      return { icon: 'clock', key: 'cinemaIntermission', values: { minutes: meta.minutes ?? 10 } }
    case 'intermission_end':
      return { icon: 'clock', key: actorId ? 'cinemaIntermissionEndBy' : 'cinemaIntermissionEnd' }
    case 'ended':
      return { icon: 'film', key: 'cinemaEnded' }
    default:
      // The film icon stays, but without a key the content of the message is shown.
      return { icon: 'film' }
  }
}

interface SystemRowProps {
  message: EventMessage
  /** The shown name of the author. */
  name: string
  /** Absent outside a conversation, where the line leads nowhere. */
  actions?: Pick<ChatActions, 'jump' | 'openPins' | 'openThread'>
}

/**
 * Joins the author's name with the values of the event for the translation. Without a key no
 * translation is used, and the button for the pins needs both a pin message and `actions`.
 */
export function SystemRow({ message, name, actions }: SystemRowProps) {
  const { t } = useI18nNamespace('chat')
  const { icon, key, values } = systemEventText(t, message)
  return (
    <EventLine message={message} icon={icon}>
      {key ? (
        <TaggedText
          t={t}
          i18nKey={`system.${key}`}
          values={{ name, ...values }}
          components={{ b: <b />, jump: jumpElement(message, actions) }}
        />
      ) : (
        message.content
      )}
      {message.type === 'SYSTEM_PIN' && actions && (
        <>
          {' '}
          <button type="button" className="qv-link" onClick={() => actions.openPins()}>
            {t('system.seePins')}
          </button>
        </>
      )}
    </EventLine>
  )
}

/** The targets of the links in a system message; plain words when the target is gone. */
function jumpElement({ type, reference, meta }: EventMessage, actions: SystemRowProps['actions']): ReactElement {
  // Without actions the tagged words are only set in bold.
  if (!actions) return <b />
  const link = (onClick: () => void) => <button type="button" className="qv-link" onClick={onClick} />
  if (type === 'SYSTEM_THREAD_CREATED') {
    // The id is checked because metadata is loosely typed; without a string there is no thread to
    // open, and the name is merely bold.
    const threadId = meta?.threadId
    return typeof threadId === 'string' ? link(() => actions.openThread(threadId)) : <b />
  }
  // A missing or deleted reference gets a span, so the sentence keeps its words but offers no
  // jump.
  return reference && !reference.deleted ? link(() => actions.jump(reference.id)) : <span />
}

/**
 * `satisfies` makes the type check fail when an event kind has no entry here, while `as const`
 * keeps the exact keys and icons.
 */
const GROUP_EVENT_TEXTS = {
  recipient_add: { key: 'add', icon: 'invite' },
  recipient_remove: { key: 'remove', icon: 'leave-call' },
  leave: { key: 'leave', icon: 'logout' },
  name_change: { key: 'rename', icon: 'edit' },
  icon_change: { key: 'icon', icon: 'image' },
} as const satisfies Record<GroupDmSystemEvent['kind'], { key: string; icon: IconName }>

/** The text of a change of a group conversation, and its icon. */
export function groupDmSystemText({ kind, name }: GroupDmSystemEvent): { key: string; icon: IconName } {
  const { key, icon } = GROUP_EVENT_TEXTS[kind]
  // A name change with an empty or missing name means that the name was removed, so it leads to
  // `system.renameClear` and not to `system.rename`. The icon is the same.
  return { key: `system.${kind === 'name_change' && !name ? 'renameClear' : key}`, icon }
}

interface GroupSystemRowProps {
  message: MessageRecord
  event: GroupDmSystemEvent
  nameOf: NameOf
}

export function GroupSystemRow({ message, event, nameOf }: GroupSystemRowProps) {
  // These keys also begin with `system.`, but they belong to the 'social' namespace, whereas
  // `SystemRow` reads its own from 'chat'.
  const { t } = useI18nNamespace('social')
  const actor = useShownName(nameOf, event.actorId)
  // Looked up for every kind of event, since a hook cannot be called conditionally.
  const target = useShownName(nameOf, event.targetId)
  const { key, icon } = groupDmSystemText(event)
  return (
    <EventLine message={message} icon={icon}>
      <TaggedText t={t} i18nKey={key} values={{ actor, target, name: event.name ?? '' }} components={{ b: <b /> }} />
    </EventLine>
  )
}
