import type { DataExport } from '@kelva/contract/records'
import { Badge, type BadgeTone, Banner, Button, Icon, Skeleton, useToast } from '@kelva/ui/index'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ApiError } from '../../core/server/api'
import { apiErrorText } from '../../core/server/errorTexts'
import { queryClient } from '../../core/server/queryClient'
import { formatDateTimeLong, formatRelativeTime, useNow } from '../../core/texts/format'
import { useLanguage } from '../../core/texts/i18n'
import {
  DATA_EXPORT_KEY,
  type DataExportState,
  downloadLink,
  isPreparing,
  requestDataExport,
  useDataExport,
} from './dataExport'
import './dataExport.css'

const CLOCK_MS = 30_000

const TONES: Record<DataExport['status'], BadgeTone> = {
  QUEUED: 'accent',
  RUNNING: 'accent',
  READY: 'success',
  FAILED: 'danger',
  EXPIRED: 'neutral',
}

/** Asks for a copy of the user's data, tells how far it is and offers the download. */
export function DataExportCard() {
  const { t } = useTranslation('settings')
  const { data, error, refetch } = useDataExport()
  if (data) return <ExportStatus state={data} />
  if (!error) return <Skeleton h={64} r={14} />
  return (
    <Banner
      tone="danger"
      icon="warning"
      action={
        <Button size="sm" variant="secondary" onClick={() => refetch()}>
          {t('retry')}
        </Button>
      }
    >
      {apiErrorText(error)}
    </Banner>
  )
}

function ExportStatus({ state }: { state: DataExportState }) {
  const { t } = useTranslation('settings')
  const { toast } = useToast()
  const language = useLanguage()
  const now = useNow(CLOCK_MS)
  const [requesting, setRequesting] = useState(false)
  const { export: latest, nextAllowedAt } = state
  const file = latest?.status === 'READY' ? downloadLink(latest.url) : undefined
  const working = isPreparing(latest)
  const coolingDown = nextAllowedAt !== null && Date.parse(nextAllowedAt) > now

  async function request() {
    setRequesting(true)
    try {
      await requestDataExport()
      toast({ id: 'data-export', tone: 'success', title: t('privacy.export.requested') })
    } catch (failure) {
      // The server knows since when the wait runs.
      if (failure instanceof ApiError && failure.code === 'RATE_LIMITED') {
        void queryClient.invalidateQueries({ queryKey: DATA_EXPORT_KEY })
      }
      toast({ id: 'data-export', tone: 'error', title: apiErrorText(failure) })
    } finally {
      setRequesting(false)
    }
  }

  return (
    <div className="data-export">
      <div className="data-export-status" aria-live="polite">
        {latest ? (
          <>
            <Badge tone={TONES[latest.status]}>{t(`privacy.export.status.${latest.status}`)}</Badge>
            <span>
              {latest.status === 'READY' && latest.expiresAt
                ? t('privacy.export.readyUntil', { date: formatDateTimeLong(new Date(latest.expiresAt), language) })
                : t('privacy.export.requestedAt', {
                    when: formatRelativeTime(new Date(latest.createdAt), now, language),
                  })}
            </span>
          </>
        ) : (
          t('privacy.export.none')
        )}
      </div>
      <div className="data-export-actions">
        {file && (
          <a className="qv-btn qv-btn--primary qv-btn--sm" href={file} download rel="noopener">
            <Icon name="download" size={16} />
            {t('privacy.export.download')}
          </a>
        )}
        <Button
          size="sm"
          variant={latest?.status === 'READY' ? 'secondary' : 'primary'}
          icon="download"
          loading={requesting}
          disabled={working || coolingDown}
          onClick={request}
        >
          {t('privacy.export.request')}
        </Button>
      </div>
      {working && <p className="data-export-note">{t('privacy.export.working')}</p>}
      {coolingDown && !working && (
        <p className="data-export-note">
          {t('privacy.export.nextAt', { when: formatRelativeTime(new Date(nextAllowedAt), now, language) })}
        </p>
      )}
    </div>
  )
}
