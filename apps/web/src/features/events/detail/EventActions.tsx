/*
 * Draws the row of buttons below an event's facts: join, interest, calendar file and share. The
 * event's status and channel decide which of them appear; only sharing is there in every state.
 * Interest changes go through the query cache, while the calendar file is built in the browser
 * from the event that is already loaded.
 */
import type { ScheduledEvent } from '@kelva/contract/records'
import { Button, IconButton, Tooltip, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { isEventOver, setEventInterest } from '../../../core/events/events'
import { copyText } from '../../../core/host/clipboard'
import { saveTextFile } from '../../../core/host/saveTextFile'
import { useJoinRoom } from '../../../core/voice/useJoinRoom'
import { useAction } from '../../../shell/parts/useAction'
import { buildEventIcs, calendarFileName, eventLink } from './calendarFile'

/** The actions of every member for an event. */
export function EventActions({ event }: { event: ScheduledEvent }) {
  const { t } = useTranslation('events')
  const cache = useQueryClient()
  const { toast } = useToast()
  const joinRoom = useJoinRoom()
  const { isBusy, run } = useAction()
  const { status, channel, communityId, name, me } = event
  // Once the event is over, the interest and calendar buttons both go, since neither has a use for
  // something that has passed.
  const isOver = isEventOver(event)

  async function copyLink() {
    // The result says whether copying worked, so a refusal is reported in the else branch and not
    // by an exception.
    const isCopied = await copyText(eventLink(event))
    if (isCopied) toast({ id: 'copied', tone: 'success', title: t('detail.linkCopied') })
    else toast({ id: 'copied', tone: 'error', title: t('detail.copyFailed') })
  }
  const saveCalendarFile = () =>
    saveTextFile(calendarFileName(name), buildEventIcs(event, eventLink(event)), 'text/calendar')

  // Joining needs an ACTIVE status and a channel, so a running event at an outside place gets no
  // join button.
  return (
    <div className="event-actions">
      {status === 'ACTIVE' && channel && (
        <Button icon="voice-channel" onClick={() => void joinRoom(communityId, channel.id)}>
          {t('detail.join')}
        </Button>
      )}
      {!isOver && (
        <Button
          variant={me.interested ? 'accent-soft' : 'secondary'}
          icon={me.interested ? 'check' : 'star'}
          aria-pressed={me.interested}
          loading={isBusy}
          onClick={() => void run(() => setEventInterest(cache, event, !me.interested))}
        >
          {t(me.interested ? 'detail.interested' : 'detail.interest')}
        </Button>
      )}
      {!isOver && (
        <Tooltip content={t('detail.reminder')}>
          <IconButton icon="clock" label={t('detail.reminder')} nativeTitle={false} onClick={saveCalendarFile} />
        </Tooltip>
      )}
      <Tooltip content={t('detail.share')}>
        <IconButton icon="share" label={t('detail.share')} nativeTitle={false} onClick={() => void copyLink()} />
      </Tooltip>
    </div>
  )
}
