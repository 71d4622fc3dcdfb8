/** Sends what users tell the platform's team, and holds the state of the bubble and its dialog. */

import { FEEDBACK_CONTEXT_MAX, type FeedbackContext, type FeedbackSubmission } from '@kelva/contract/feedback'
import { create } from 'zustand'
import { onAccountChange } from '../../core/account/accountReset'
import { CLIENT_PLATFORM, desktopBridge } from '../../core/host/config'
import { api } from '../../core/server/api'
import { knownPublicConfig } from '../../core/server/publicConfig'
import { currentLanguage } from '../../core/texts/i18n'
import { APP_VERSION, BUILD_SHA } from '../appVersion'

const HIDDEN_KEY = 'kelva.feedback.hidden'

export function feedbackContext(page: Window = window): FeedbackContext {
  const web = `${APP_VERSION}+${BUILD_SHA}`
  return {
    route: page.location.pathname.slice(0, FEEDBACK_CONTEXT_MAX.route),
    appVersion: (desktopBridge ? `${desktopBridge.version} · ${web}` : web).slice(0, FEEDBACK_CONTEXT_MAX.appVersion),
    platform: CLIENT_PLATFORM,
    locale: currentLanguage(),
    viewport: `${Math.round(page.innerWidth)}x${Math.round(page.innerHeight)}`,
  }
}

export const sendFeedback = (submission: FeedbackSubmission) => api.post('/feedback', submission)

// ── The bubble and its dialog ───────────────────────────────────────────────────────────────────────────────────────

interface FeedbackState {
  open: boolean
  /** The user has sent the bubble away until the browser session ends. */
  hidden: boolean
  /** Whether the platform wants feedback; null until it has said so. */
  enabled: boolean | null
}

function wasHidden(): boolean {
  try {
    return sessionStorage.getItem(HIDDEN_KEY) === '1'
  } catch {
    return false
  }
}

export const useFeedbackStore = create<FeedbackState>()(() => ({ open: false, hidden: wasHidden(), enabled: null }))

export const openFeedback = (): void => useFeedbackStore.setState({ open: true })
export const closeFeedback = (): void => useFeedbackStore.setState({ open: false })

export function hideFeedbackBubble(): void {
  useFeedbackStore.setState({ hidden: true })
  try {
    sessionStorage.setItem(HIDDEN_KEY, '1')
  } catch {
    // The bubble then comes back with the next page.
  }
}

onAccountChange(closeFeedback)

let asked = false

/** Asks once a page whether feedback is wanted. Without an answer it is still offered. */
export async function checkFeedbackEnabled(): Promise<void> {
  if (asked) return
  asked = true
  try {
    const config = await knownPublicConfig<{ feedback: { enabled?: boolean } }>()
    useFeedbackStore.setState({ enabled: config?.feedback?.enabled !== false })
  } catch {
    useFeedbackStore.setState({ enabled: false })
  }
}
