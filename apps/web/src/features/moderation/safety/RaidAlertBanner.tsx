import type { RaidAlert } from '@kelva/contract/moderation'
import { Banner, IconButton } from '@kelva/ui'
import { formatTime } from '../../../core/texts/format'
import { useSafetyI18n } from './texts'

interface RaidAlertBannerProps {
  alert: RaidAlert
  onDismiss: () => void
}

export function RaidAlertBanner({ alert, onDismiss }: RaidAlertBannerProps) {
  const { t, lang } = useSafetyI18n()
  const { joinsLastMinute: count, threshold, at } = alert
  return (
    <Banner
      tone="warning"
      icon="shield"
      live="assertive"
      action={<IconButton size="sm" icon="close" label={t('raid.dismiss')} onClick={onDismiss} />}
    >
      {t('raid.alertBanner', { time: formatTime(new Date(at), lang), count, threshold })}
    </Banner>
  )
}
