import { Banner, IconButton } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  ANNOUNCEMENT_TONES,
  announcementKey,
  hideAnnouncement,
  readHiddenAnnouncement,
  usePlatformConfig,
} from '../core/server/platformConfig'
import { useLanguage } from '../core/texts/i18n'

/** The platform's announcement for everybody. Only a danger cannot be hidden. */
export function AnnouncementBanner() {
  const { t } = useTranslation('shell')
  const language = useLanguage()
  const announcement = usePlatformConfig((config) => config.announcement)
  const [hiddenKey, setHiddenKey] = useState(readHiddenAnnouncement)
  if (!announcement) return null

  const { tone, message } = announcement
  const key = announcementKey(announcement)
  const canHide = tone !== 'danger'
  if (canHide && key === hiddenKey) return null
  const hide = () => {
    hideAnnouncement(announcement)
    setHiddenKey(key)
  }
  return (
    <div className="shell-banner">
      <Banner
        tone={ANNOUNCEMENT_TONES[tone]}
        icon={tone === 'info' ? 'info' : 'warning'}
        action={canHide && <IconButton size="sm" icon="close" label={t('announcement.hide')} onClick={hide} />}
      >
        {(language === 'en' && message.en) || message.tr}
      </Banner>
    </div>
  )
}
