/*
 * Picks the one reason that is shown when several apply: the checks run from a block over
 * unaccepted rules and a running timeout to a missing permission, and the first match wins. The
 * timeout is measured against the clock in each render, so the lock ends by itself once the time
 * is over.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { ComposerLock } from '@kelva/ui'
import { openModal } from '../../../core/frame/shellStores'
import { useGatewayStore } from '../../../core/realtime/store'
import { formatDurationShort, useNowWhile } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'

const FAST_TICK_MS = 1000
const SLOW_TICK_MS = 15_000

interface LockReasons {
  communityId: Snowflake | undefined
  blocked: boolean
  maySend: boolean
  message: string | null | undefined
}

/** Why nothing can be written; null when it can. */
export function useComposerLock({ communityId, blocked, maySend, message }: LockReasons): ComposerLock | null {
  const { t } = useI18nNamespace('chat')
  const language = useLanguage()
  const member = useGatewayStore(({ communities }) => (communityId ? communities[communityId]?.member : undefined))
  // Without a timeout this is 0, which makes `left` negative, so no tick is asked for.
  const timeoutEnd = member?.timeoutUntil ? Date.parse(member.timeoutUntil) : 0
  const left = timeoutEnd - Date.now()
  // With 45 seconds left it ticks each second, with ten minutes left every 15 seconds. It stands
  // before the returns because hooks must run in the same order in each render.
  useNowWhile(left > 0, left < MINUTE_MS ? FAST_TICK_MS : SLOW_TICK_MS)

  if (blocked) return { kind: 'blocked' }
  if (communityId && member?.pending) {
    return {
      kind: 'custom',
      message: (
        <>
          {t('lock.rules')}{' '}
          <button
            type="button"
            className="qv-composer-lock-action"
            onClick={() => openModal({ kind: 'rules', communityId })}
          >
            {t('lock.rulesAction')}
          </button>
        </>
      ),
    }
  }
  if (left > 0) return { kind: 'timeout', left: formatDurationShort(left, language) }
  if (!maySend) return message ? { kind: 'custom', message } : { kind: 'no-permission' }
  return null
}
