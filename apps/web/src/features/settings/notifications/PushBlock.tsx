/*
 * Manages push messages for this device and lists the other devices that receive them.
 * useDevicePush gathers what the block needs: whether push is possible here, the permission, and
 * the device list from the query cache. The switch has no state of its own; it is on when the list
 * has an entry marked as current and push is supported. Turning it on or off therefore ends with a
 * refetch of the list, and removing another device does the same through the reload callback.
 */
import { Banner, Button, Icon } from '@kelva/ui'
import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../../core/account/session'
import { useSaveSettings } from '../../../core/account/userSettings'
import { isPhoneApp } from '../../../core/host/config'
import { ApiError } from '../../../core/server/api'
import { formatRelativeTime } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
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
  // Support is null until the first checks finish. In that time there is no reason to show, and
  // the switch is disabled because support?.ok is not true.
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

/**
 * Picks the text that explains how to lift a refusal; null, for no phone app, gets the general
 * one.
 */
const deniedText = (app: 'ios' | 'android' | null) =>
  app === 'ios' ? 'deniedIos' : app === 'android' ? 'deniedAndroid' : 'denied'

/** The push messages to this device, and what prevents them. */
function useDevicePush() {
  const { t } = useTranslation('notifications')
  // Passing the function itself makes React call it on the first render and keep the result. The
  // effect below depends on this value, so a new object on each render would repeat its requests.
  const [environment] = useState(currentPushEnvironment)
  const [support, setSupport] = useState<PushSupport | null>(null)
  const [permission, setPermission] = useState<NotificationPermission>('default')
  // A desktop environment does not fetch the list, so data stays undefined unless it is already
  // cached; then there is no current device and others is an empty array.
  const devices = useQuery({
    queryKey: PUSH_DEVICES_KEY,
    queryFn: listPushDevices,
    enabled: !environment.desktop,
  })

  useEffect(() => {
    // Guards against answers that arrive after the block has closed or the effect has been cleaned
    // up.
    let isShown = true
    // Waits for the three answers together, so support and permission are set at the same time and
    // the banner does not pass through a state based on half of them.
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

  // The messages denied and dismissed have texts of their own. For other failures the device list
  // tells which action was tried: with a current device it was the removal, without one the
  // subscription. An Error with the message offline on a registered device thus gives
  // push.errors.remove.
  const { isBusy, run } = useAction((failure) => {
    const reason = failure instanceof Error ? failure.message : ''
    return t(`push.errors.${['denied', 'dismissed'].includes(reason) ? reason : current ? 'remove' : 'subscribe'}`)
  })

  function toggle(wanted: boolean) {
    const userId = useSessionStore.getState().me?.id
    // Subscribing needs the account's id, so without a signed-in user nothing happens and the
    // switch stays where it is.
    if (!userId) return
    void run<unknown>(() => (wanted ? enablePush(userId) : disablePush(current)), {
      done: t(wanted ? 'push.enabled' : 'push.disabled'),
      // Enabling may have prompted the user, so the permission is read again. The refetch is what
      // moves the switch, because its state comes from the list.
      async after() {
        setPermission(await devicePushPermission())
        await devices.refetch()
      },
    })
  }

  return {
    environment,
    support,
    isDenied: permission === 'denied',
    isBusy,
    isLoading: devices.isLoading,
    current,
    others: devices.data?.filter((device) => !device.current) ?? [],
    toggle,
    reload: devices.refetch,
  }
}

function TestButton({ device }: { device: PushDevice }) {
  const { t } = useTranslation('notifications')
  // Status 429 means too many requests in a short time, and gets a text of its own; other failures
  // share the general one.
  const { isBusy, run } = useAction((failure) =>
    t(`push.errors.${failure instanceof ApiError && failure.status === 429 ? 'rate' : 'test'}`),
  )
  const test = () => run(() => sendTestPush(device.id), { done: t('push.testSent') })
  return (
    <div>
      <Button variant="secondary" size="sm" icon="bell" loading={isBusy} onClick={test}>
        {t('push.test')}
      </Button>
    </div>
  )
}

function OtherDevice({ device, onRemoved }: { device: PushDevice; onRemoved: () => Promise<unknown> }) {
  const { t } = useTranslation('notifications')
  const language = useLanguage()
  // An empty name counts as missing too, so the row and the label of its button still have
  // something to show.
  const name = device.deviceName || t('push.unknownDevice')

  const { isBusy, run } = useAction(() => t('push.errors.remove'))
  // The row is not taken out here. It goes when the refetch passed as onRemoved returns a list
  // without this device.
  const remove = () => run(() => removePushDevice(device.id), { done: t('push.removed', { name }), after: onRemoved })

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
      <Button
        variant="secondary"
        size="sm"
        loading={isBusy}
        aria-label={`${t('push.remove')}: ${name}`}
        onClick={remove}
      >
        {t('push.remove')}
      </Button>
    </li>
  )
}
