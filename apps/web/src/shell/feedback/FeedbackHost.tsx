/*
 * Places the feedback bubble and, while the shared store says open, the dialog. On mounting it
 * asks whether feedback is wanted; the answer reaches the bubble through that store. Clicking the
 * bubble sets the open flag, and closing the dialog clears it, which unmounts the dialog with its
 * draft and any running upload.
 */
import { Icon, IconButton, useBreakpoint } from '@kelva/ui'
import { lazy, Suspense, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { isDetailRoute, useDrawerStore } from '../../core/frame/layoutState'
import { useVoiceSessionStore } from '../../core/voice/session'
import { checkFeedbackEnabled, hideFeedbackBubble, openFeedback, useFeedbackStore } from './feedback'
import './feedback.css'

/**
 * React's lazy expects a default export, so the named one is wrapped. The module is fetched when
 * the dialog first renders.
 */
const FeedbackDialog = lazy(() => import('./FeedbackDialog').then((module) => ({ default: module.FeedbackDialog })))

/** Lets the user write to the platform's team from every page. */
export function FeedbackHost() {
  const isOpen = useFeedbackStore((state) => state.open)
  // The void operator keeps the promise from being returned, which React would take for a cleanup
  // function.
  useEffect(() => void checkFeedbackEnabled(), [])
  return (
    <>
      <FeedbackBubble />
      {isOpen && (
        <Suspense>
          <FeedbackDialog />
        </Suspense>
      )}
    </>
  )
}

function FeedbackBubble() {
  const { t } = useTranslation('common')
  const { pathname } = useLocation()
  const isPhone = useBreakpoint() === 'mobile'
  const isBehindDrawer = useDrawerStore((state) => state.open)
  // Null, the value before the answer, counts as not offered, so the bubble can't flash up and
  // vanish again.
  const isOffered = useFeedbackStore(({ enabled, hidden }) => enabled === true && !hidden)
  // Being connected is not enough: the user must also share a screen or watch one.
  const isShowingStream = useVoiceSessionStore(
    ({ status, sharing, watching }) => status === 'connected' && (sharing || watching !== null),
  )
  // On phones a conversation needs the whole screen.
  const isCovered = isPhone && isDetailRoute(pathname)
  if (!isOffered || isShowingStream || isCovered) return null
  return (
    <section aria-label={t('feedback.bubble')} className="feedback-bubble" inert={isBehindDrawer}>
      <button type="button" className="feedback-bubble-open" onClick={openFeedback}>
        <Icon name="chat" size={16} />
        <span>{t('feedback.bubble')}</span>
      </button>
      <IconButton icon="close" size="sm" iconSize={14} label={t('feedback.hideBubble')} onClick={hideFeedbackBubble} />
    </section>
  )
}
