/*
 * Edits the quiet hours. The stored settings drive the switches and the badge, while
 * useEditedTimes keeps a draft of the two times, so that typing does not save on each change. A
 * draft is written after a pause, together with the main switch, or when the editor closes. The
 * three ways share take, which empties the waiting slot first, so one draft is not written twice.
 */
import { DEFAULT_TIME_ZONE, QUIET_HOURS_DEFAULT, type QuietHours } from '@kelva/contract/userSettings'
import { Badge, Input } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSaveSettings } from '../../../core/account/userSettings'
import { inQuietHours } from '../../../core/notifications/quietHours'
import { SwitchRow } from '../../../shell/settingsKit'
import { type QuietTimes, quietHoursError } from './quietTimes'

const WRITE_DELAY_MS = 600

interface QuietHoursEditorProps {
  stored: QuietHours
  timezone: string
}

export function QuietHoursEditor({ stored, timezone }: QuietHoursEditorProps) {
  const { t } = useTranslation('notifications')
  const save = useSaveSettings()
  // Builds the group from the newest settings at the time of saving, not from the rendered ones,
  // so a change made shortly before is kept. Later spreads win: defaults, then the newest values,
  // then the part. With a newest start of 21:45, writing friendsBypass alone still sends 21:45.
  const write = (part: Partial<QuietHours>) =>
    void save((newest) => ({
      notifications: { quietHours: { ...QUIET_HOURS_DEFAULT, ...newest.notifications.quietHours, ...part } },
    }))
  // The main switch spreads take() into its write, so waiting times and the new state go out in
  // one save. Spreading undefined adds nothing, so with no valid draft just the switch changes.
  const { times, edit, take } = useEditedTimes(stored, write)
  const isSame = quietHoursError(times) === 'same'
  return (
    <>
      <SwitchRow
        label={t('settings.quietHours')}
        description={t('settings.quietHoursDesc')}
        checked={stored.enabled}
        onChange={(enabled) => write({ ...take(), enabled })}
      />
      {stored.enabled && (
        <div className="nset-times">
          <Input
            type="time"
            icon="clock"
            label={t('settings.quietStart')}
            value={times.start}
            error={isSame && t('settings.quietSame')}
            onChange={(event) => edit({ start: event.target.value })}
          />
          <Input
            type="time"
            icon="clock"
            label={t('settings.quietEnd')}
            value={times.end}
            onChange={(event) => edit({ end: event.target.value })}
          />
        </div>
      )}
      <p className="qv-t-caption qv-c-3 nset-note">
        {t('settings.quietZone', { zone: timezone || DEFAULT_TIME_ZONE })}{' '}
        {inQuietHours(stored, timezone) && <Badge icon="bell-off">{t('settings.quietNow')}</Badge>}
      </p>
      <SwitchRow
        label={t('settings.quietFriends')}
        description={t('settings.quietFriendsDesc')}
        checked={stored.friendsBypass}
        onChange={(friendsBypass) => write({ friendsBypass })}
      />
    </>
  )
}

/** The times as they are typed. They are saved after a pause in typing, or at once when the editor closes. */
function useEditedTimes({ start, end }: QuietTimes, write: (times: QuietTimes) => void) {
  // Null means that there is no draft and the stored times are shown.
  const [edited, setEdited] = useState<QuietTimes | null>(null)
  const waiting = useRef<{ times: QuietTimes; timer: ReturnType<typeof setTimeout> } | null>(null)
  const times = edited ?? { start, end }

  /** Returns the times that wait to be saved, if they are valid. */
  function take(): QuietTimes | undefined {
    const waited = waiting.current
    if (!waited) return undefined
    // The timer is stopped and the slot emptied before the check, so rejected times are dropped
    // from saving but stay on screen with their error.
    clearTimeout(waited.timer)
    waiting.current = null
    if (quietHoursError(waited.times)) return undefined
    setEdited(null)
    return waited.times
  }

  function commit() {
    const taken = take()
    // Times typed back to the stored values cause no request.
    if (taken && (taken.start !== start || taken.end !== end)) write(taken)
  }
  // The timer and the closing cleanup run later than the render that created them. Through this
  // ref, refreshed after each render, they reach a commit that compares with the current stored
  // times.
  const latestCommit = useRef(commit)
  useEffect(() => {
    latestCommit.current = commit
  })
  // The empty dependency list keeps this cleanup from running between renders; when the editor
  // closes it saves what still waits for the timer.
  useEffect(() => () => latestCommit.current(), [])

  // Invalid times are replaced when another device changes the stored ones.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the stored times is the reason to run.
  useEffect(() => {
    // A draft that still waits is kept, so a stored change from elsewhere does not wipe out what
    // the user is typing.
    if (!waiting.current) setEdited(null)
  }, [start, end])

  function edit(part: Partial<QuietTimes>) {
    // Starts from the times on screen, so both fields share one draft. A start typed at 0 ms and
    // an end at 400 ms lead to one commit at about 1000 ms with both values.
    const next = { ...times, ...part }
    setEdited(next)
    clearTimeout(waiting.current?.timer)
    waiting.current = { times: next, timer: setTimeout(() => latestCommit.current(), WRITE_DELAY_MS) }
  }
  return { times, edit, take }
}
