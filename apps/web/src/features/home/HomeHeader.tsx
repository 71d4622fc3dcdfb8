/*
 * Draws the top of the home page: a greeting by time of day, a summary of what is new, and the
 * buttons for notifications and the custom status. The greeting does not wait for the home data;
 * the summary does, and shows a placeholder while loading.
 */
import { MINUTE_MS } from '@kelva/contract/durations'
import type { HomeData } from '@kelva/contract/home'
import { Button, Skeleton } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../core/account/session'
import { CustomStatusDialog } from '../../core/frame/shellModules'
import { partOfDay, useNow } from '../../core/texts/format'
import { MobileNavButtons } from '../../shell/MobileNavButtons'
import { NotificationBell } from '../../shell/NotificationBell'
import { homeSummaryLines } from './homeSummary'

/** Greets the person and summarises what is new for them. */
export function HomeHeader({ data, isLoading }: { data: HomeData | undefined; isLoading: boolean }) {
  const { t } = useTranslation('home')
  const { t: common } = useTranslation('common')
  // The session's name wins over the one in the home data. Until either is there, the greeting
  // gets an empty name.
  const me = useSessionStore((session) => session.me)
  const [isChoosingStatus, setIsChoosingStatus] = useState(false)
  const greeting = common(`greeting.${partOfDay(new Date(useNow(MINUTE_MS)))}`)
  // Undefined without data, which differs from an empty list: only the empty list gives the calm
  // text.
  const lines = data && homeSummaryLines(data.summary, t)
  return (
    <header className="home-head">
      <MobileNavButtons />
      <div className="home-greeting">
        <h1 className="qv-t-h1">
          {common('greeting.line', { greeting, name: me?.displayName ?? data?.greeting.name ?? '' })}
        </h1>
        <p className="qv-c-2">
          {t('summary.lead')} {isLoading && <Skeleton w={180} h={12} />}
          {lines && summaryText(lines, t('summary.calm'))}
        </p>
      </div>
      <div className="home-head-actions">
        <NotificationBell />
        <Button
          variant="secondary"
          icon="reaction"
          aria-label={t('setStatus')}
          onClick={() => setIsChoosingStatus(true)}
        >
          <span className="home-head-label">{t('setStatus')}</span>
        </Button>
      </div>
      {me && <CustomStatusDialog open={isChoosingStatus} onOpenChange={setIsChoosingStatus} me={me} />}
    </header>
  )
}

/**
 * Two lines `a` and `b` become `a, b.` in bold; no lines give `calm`.
 */
const summaryText = (lines: readonly string[], calm: string) =>
  lines.length > 0 ? <strong>{`${lines.join(', ')}.`}</strong> : calm
