import { Banner, IconButton } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { subscribeDispatch } from '../core/gateway/gateway'
import {
  ANNOUNCEMENT_REFRESH_MS,
  ANNOUNCEMENT_TONES,
  announcementKey,
  applyPlatformConfig,
  fetchPlatformConfig,
  hideAnnouncement,
  type PlatformConfigPatch,
  readHiddenAnnouncement,
  usePlatformConfig,
} from '../core/server/platformConfig'
import { useLanguage } from '../core/texts/i18n'

/** Keeps the public configuration fresh while the signed-in frame stands. */
function useFreshPlatformConfig() {
  useEffect(() => {
    const refresh = () => void fetchPlatformConfig()
    refresh()
    const timer = setInterval(refresh, ANNOUNCEMENT_REFRESH_MS)
    window.addEventListener('focus', refresh)
    const stopEvents = subscribeDispatch((event, data) => {
      if (event === 'PLATFORM_CONFIG_UPDATE') applyPlatformConfig(data as PlatformConfigPatch)
    })
    return () => {
      clearInterval(timer)
      window.removeEventListener('focus', refresh)
      stopEvents()
    }
  }, [])
}

/** What the platform has to tell everybody. Only a danger cannot be hidden. */
export function AnnouncementBanner() {
  const { t } = useTranslation('shell')
  const language = useLanguage()
  useFreshPlatformConfig()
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
