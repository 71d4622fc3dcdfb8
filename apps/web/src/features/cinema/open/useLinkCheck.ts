/*
 * Turns a typed link into one of four states for the form. An empty text and a link without a
 * YouTube id are settled at once; any other link waits for a pause in typing and then goes to the
 * server. Only the server's answer is kept as state, so until it arrives the result is 'checking'.
 */
import { parseYouTubeId } from '@kelva/contract/videoLinks'
import { useEffect, useState } from 'react'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { cinemaApi, type VideoCheck } from '../api'

const TYPING_PAUSE_MS = 350

export type LinkCheck =
  { kind: 'idle' } | { kind: 'checking' } | { kind: 'error'; message: string } | { kind: 'ok'; video: VideoCheck }

/** Asks the server what a link leads to, once the user has stopped typing. */
export function useLinkCheck(link: string): LinkCheck {
  const { t } = useI18nNamespace('cinema')
  const [answer, setAnswer] = useState<LinkCheck | null>(null)
  const isVideo = parseYouTubeId(link) !== null
  // biome-ignore lint/correctness/useExhaustiveDependencies: another language needs no new check
  useEffect(() => {
    if (!isVideo) return
    // Clearing the timer stops only a request that has not been sent; this flag makes a late
    // answer for an older link count for nothing.
    let isCurrent = true
    const take = (next: LinkCheck) => isCurrent && setAnswer(next)
    const timer = setTimeout(() => {
      cinemaApi.validate(link).then(
        (video) => take({ kind: 'ok', video }),
        (error) => take({ kind: 'error', message: actionErrorText(error, t('open.checkFailed')) }),
      )
    }, TYPING_PAUSE_MS)
    return () => {
      isCurrent = false
      clearTimeout(timer)
      // Otherwise the answer for the previous link would stand beside the new one until its own
      // check ended.
      setAnswer(null)
    }
  }, [link, isVideo])
  if (!link.trim()) return { kind: 'idle' }
  if (!isVideo) return { kind: 'error', message: t('open.notYoutube') }
  return answer ?? { kind: 'checking' }
}
