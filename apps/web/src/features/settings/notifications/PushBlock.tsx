import { Banner, Button, Icon, useToast } from '@kelva/ui'
import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../../core/account/session'
import { useSaveSettings } from '../../../core/account/userSettings'
import { isPhoneApp } from '../../../core/host/config'
import { ApiError } from '../../../core/server/api'
import { formatRelativeTime } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import {
  appServerOn,
  currentPushEnvironment,
  devicePushPermission,
  disablePush,
  enablePush,
  listPushDevices,
  type PushDevice,
  type PushSupport,
  pushServerConfig,
  pushSupport,
  removePushDevice,
  sendTestPush,
} from '../../../shell/push'
import { SettingsBlock, SwitchRow } from '../../../shell/settingsKit'

const PUSH_DEVICES_KEY = ['push-devices'] as const

/** Messages to this device while the application is closed, and the other devices that get them. */
export function PushBlock({ previews }: { previews: boolean }) {
  const { t } = useTranslation('notifications')
  const save = useSaveSettings()
  const push = useDevicePush()
  const { support, isDenied, current, others } = push
  const unavailable = support && !support.ok ? t(`push.unavailable.${support.reason}`) : undefined
  return (
    <SettingsBlock id="nset-push" title={t('push.title')} description={t('push.help')}>
      {support && !support.ok ? (
        <Banner
          tone={support.reason === 'ios-install' ? 'accent' : undefined}
          icon={support.reason === 'ios-install' ? 'smartphone' : 'info'}
        >
          {unavailable}
        </Banner>
      ) : (
        isDenied && (
          <Banner tone="warning" icon="bell-off">
            {t(`push.errors.${deniedText(push.environment.app)}`)}
          </Banner>
        )
      )}
      <SwitchRow
        label={t('push.toggle')}
        description={t('push.toggleDesc')}
        checked={Boolean(current && support?.ok)}
        disabled={!support?.ok || isDenied || push.isBusy || push.isLoading}
        hint={unavailable}
        onChange={push.toggle}
      />
      {current && support?.ok && <TestButton device={current} />}
      <SwitchRow
        label={t('push.previews')}
        description={t('push.previewsDesc')}
        checked={previews}
        onChange={(pushPreviews) => void save({ notifications: { pushPreviews } })}
      />
      {others.length > 0 && (
        <div>
          <h3 className="qv-t-label nset-devices-title">{t('push.otherDevices')}</h3>
          <ul className="nset-list">
            {others.map((device) => (
              <OtherDevice key={device.id} device={device} onRemoved={push.reload} />
            ))}
          </ul>
        </div>
      )}
      {!isPhoneApp && <p className="qv-t-caption qv-c-3 nset-note">{t('push.iosNote')}</p>}
    </SettingsBlock>
  )
}

const deniedText = (app: 'ios' | 'android' | null) =>
  app === 'ios' ? 'deniedIos' : app === 'android' ? 'deniedAndroid' : 'denied'

/** This device's own push messages, and what stands in their way. */
function useDevicePush() {
  const { t } = useTranslation('notifications')
  const { toast } = useToast()
  const [environment] = useState(currentPushEnvironment)
  const [support, setSupport] = useState<PushSupport | null>(null)
  const [permission, setPermission] = useState<NotificationPermission>('default')
  const [isBusy, setIsBusy] = useState(false)
  const devices = useQuery({
    queryKey: PUSH_DEVICES_KEY,
    queryFn: listPushDevices,
    enabled: !environment.desktop,
  })

  useEffect(() => {
    let isShown = true
    void Promise.all([pushServerConfig(), appServerOn(), devicePushPermission()]).then(([web, app, allowed]) => {
      if (!isShown) return
      setSupport(pushSupport(environment, web !== null, app))
      setPermission(allowed)
    })
    return () => {
      isShown = false
    }
  }, [environment])

  const current = devices.data?.find((device) => device.current)

  async function toggle(wanted: boolean) {
    const userId = useSessionStore.getState().me?.id
    if (!userId) return
    setIsBusy(true)
    try {
      await (wanted ? enablePush(userId) : disablePush(current))
      toast({ tone: 'success', title: t(wanted ? 'push.enabled' : 'push.disabled'), id: 'push' })
    } catch (error) {
      const reason = error instanceof Error ? error.message : ''
      const text = reason === 'denied' || reason === 'dismissed' ? reason : wanted ? 'subscribe' : 'remove'
      toast({ tone: 'error', title: t(`push.errors.${text}`), id: 'push' })
    }
    setPermission(await devicePushPermission())
    await devices.refetch()
    setIsBusy(false)
  }

  return {
    environment,
    support,
    isDenied: permission === 'denied',
    isBusy,
    isLoading: devices.isLoading,
    current,
    others: devices.data?.filter((device) => !device.current) ?? [],
    toggle: (wanted: boolean) => void toggle(wanted),
    reload: () => void devices.refetch(),
  }
}

function TestButton({ device }: { device: PushDevice }) {
  const { t } = useTranslation('notifications')
  const { toast } = useToast()

  async function test() {
    try {
      await sendTestPush(device.id)
      toast({ tone: 'success', title: t('push.testSent'), id: 'push-test' })
    } catch (error) {
      const text = error instanceof ApiError && error.status === 429 ? 'rate' : 'test'
      toast({ tone: 'error', title: t(`push.errors.${text}`), id: 'push-test' })
    }
  }
  return (
    <div>
      <Button variant="secondary" size="sm" icon="bell" onClick={test}>
        {t('push.test')}
      </Button>
    </div>
  )
}

function OtherDevice({ device, onRemoved }: { device: PushDevice; onRemoved: () => void }) {
  const { t } = useTranslation('notifications')
  const { toast } = useToast()
  const language = useLanguage()
  const name = device.deviceName || t('push.unknownDevice')

  async function remove() {
    try {
      await removePushDevice(device.id)
      toast({ tone: 'success', title: t('push.removed', { name }), id: 'push' })
    } catch {
      toast({ tone: 'error', title: t('push.errors.remove'), id: 'push' })
    }
    onRemoved()
  }

  return (
    <li>
      <Icon name="smartphone" size={20} />
      <span className="nset-names">
        <span className="qv-t-label qv-truncate">{name}</span>
        <span className="qv-t-caption qv-c-3">
          {device.lastUsedAt
            ? t('push.lastUsed', { when: formatRelativeTime(new Date(device.lastUsedAt), Date.now(), language) })
            : t('push.neverUsed')}
        </span>
      </span>
      <Button variant="secondary" size="sm" aria-label={`${t('push.remove')}: ${name}`} onClick={remove}>
        {t('push.remove')}
      </Button>
    </li>
  )
}
