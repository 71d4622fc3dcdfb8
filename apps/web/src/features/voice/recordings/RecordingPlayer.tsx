/*
 * Fetches an address for the recording and then shows a video or audio element for it. A failed
 * fetch and a failed playback end in the same message, whose button starts over with a new
 * address.
 */
import type { Recording } from '@kelva/contract/recordings'
import { Button, Spinner } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { recordingUrl, useRecordingErrorText } from './api'

/** Plays a finished recording from a temporary address. */
export function RecordingPlayer({ recording: { id, channelName, mimeType } }: { recording: Recording }) {
  const { t } = useI18nNamespace('recordings')
  const errorText = useRecordingErrorText()
  // The number itself is never shown; raising it only makes the effect run again.
  const [attempt, setAttempt] = useState(0)
  const [url, setUrl] = useState<string | null>(null)
  const [problem, setProblem] = useState<string | null>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt needs a new address, a new language does not.
  useEffect(() => {
    // Each run has its own flag, so a late answer for an earlier id or attempt cannot replace the
    // present one.
    let isShown = true
    setUrl(null)
    setProblem(null)
    recordingUrl(id, false).then(
      (address) => isShown && setUrl(address),
      (error) => isShown && setProblem(errorText(error)),
    )
    return () => {
      isShown = false
    }
  }, [id, attempt])

  // The problem is tested before the address, since after a playback error `url` is still set.
  if (problem !== null) {
    return (
      <div role="alert" className="rec-player rec-player--failed">
        <span>{problem}</span>
        <Button size="sm" variant="secondary" icon="refresh" onClick={() => setAttempt(attempt + 1)}>
          {t('list.retry')}
        </Button>
      </div>
    )
  }
  if (!url) {
    return (
      <div className="rec-player">
        <Spinner size={20} />
      </div>
    )
  }
  // A missing type falls back to the audio element.
  const Player = mimeType?.startsWith('video/') ? 'video' : 'audio'
  return (
    <Player
      className="rec-player"
      src={url}
      controls
      preload="metadata"
      aria-label={t('list.playerLabel', { channel: channelName })}
      onError={() => setProblem(t('errors.playback'))}
    />
  )
}
