import type { UserSettings } from '@kelva/contract/userSettings'
import { type DesktopPrefs, type HostFacts, WINDOW_SIZE_PRESETS, type WindowSize } from '@kelva/shared/desktopBridge'
import { Banner, Button, RadioGroup, SelectField } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { keyLabel } from '../../core/frame/keybinds'
import { desktopBridge } from '../../core/host/config'
import { useLanguage } from '../../core/texts/i18n'
import { DebouncedSlider, SettingRow, SettingsBlock, SettingsLoader, SwitchRow } from '../settingsKit'
import { GamesBlock } from './GamesBlock'
import { ShortcutsBlock } from './ShortcutsBlock'
import { shortcutBindings } from './shortcuts'
import { previewDesktopPrefs, useChangeDesktopPrefs } from './useDesktopPrefs'
import './desktopSettings.css'

/** The desktop application's start, its window and its work beside other programs. */
export function DesktopSection() {
  return (
    <SettingsLoader>
      {(settings) => (
        <>
          <WindowBlock prefs={settings.desktop} />
          <GamesBlock settings={settings} />
          <VoicePanelBlock settings={settings} />
          <ShortcutsBlock settings={settings} />
        </>
      )}
    </SettingsLoader>
  )
}

/** Data that only the host has. Requested again when the preference changes that needs a restart. */
function useHostFacts(hardwareAcceleration: boolean): HostFacts | null {
  const [facts, setFacts] = useState<HostFacts | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the preference is what calls for new facts.
  useEffect(() => {
    let isLatest = true
    desktopBridge?.settings.get().then(
      (answer) => isLatest && setFacts(answer),
      () => {},
    )
    return () => {
      isLatest = false
    }
  }, [hardwareAcceleration])
  return facts
}

function WindowBlock({ prefs }: { prefs: DesktopPrefs }) {
  const { t } = useTranslation('settings')
  const { t: tDesktop } = useTranslation('desktop')
  const change = useChangeDesktopPrefs()
  const facts = useHostFacts(prefs.hardwareAcceleration)
  return (
    <SettingsBlock id="desktop-window" title={t('desktop.startTitle')}>
      {facts?.canOpenAtLogin !== false && <LoginStart prefs={prefs} isStoreCopy={facts?.store === true} />}
      <SwitchRow
        label={t('desktop.closeToTray')}
        description={t('desktop.closeToTrayHelp')}
        checked={prefs.closeToTray}
        onChange={(closeToTray) => change({ closeToTray })}
      />
      <WindowSizeField />
      <SwitchRow
        label={t('advanced.hardwareAcceleration')}
        description={t('desktop.hardwareHelp')}
        checked={prefs.hardwareAcceleration}
        onChange={(hardwareAcceleration) => change({ hardwareAcceleration })}
      />
      {facts && facts.hardwareAccelerationActive !== prefs.hardwareAcceleration && (
        <Banner
          icon="refresh"
          action={
            <Button variant="secondary" size="sm" onClick={() => desktopBridge?.settings.relaunch()}>
              {tDesktop('restart.now')}
            </Button>
          }
        >
          {tDesktop('restart.pending')}
        </Banner>
      )}
    </SettingsBlock>
  )
}

function LoginStart({ prefs, isStoreCopy }: { prefs: DesktopPrefs; isStoreCopy: boolean }) {
  const { t } = useTranslation('settings')
  const change = useChangeDesktopPrefs()
  return (
    <>
      {isStoreCopy ? (
        <SettingRow
          label={t('desktop.openOnStartup')}
          description={t('desktop.openOnStartupStore')}
          control={
            <Button
              variant="secondary"
              size="sm"
              icon="external"
              onClick={() => desktopBridge?.settings.openSystem?.('startup-apps')}
            >
              {t('desktop.openStartupApps')}
            </Button>
          }
        />
      ) : (
        <SwitchRow
          label={t('desktop.openOnStartup')}
          description={t('desktop.openOnStartupHelp')}
          checked={prefs.openOnStartup}
          onChange={(openOnStartup) => change({ openOnStartup })}
        />
      )}
      <SwitchRow
        label={t('desktop.startMinimized')}
        checked={prefs.startMinimized}
        disabled={!prefs.openOnStartup && !isStoreCopy}
        onChange={(startMinimized) => change({ startMinimized })}
      />
    </>
  )
}

/** The size belongs to this computer and not to the account: the host keeps it. */
function WindowSizeField() {
  const { t } = useTranslation('settings')
  const [size, setSize] = useState<WindowSize | null>(null)
  useEffect(() => {
    desktopBridge?.window.getSize?.().then(setSize, () => {})
  }, [])
  const hostWindow = desktopBridge?.window
  if (!size || !hostWindow?.setSize) return null

  function labelOf(preset: WindowSize): string {
    const [w = 0, h = 0] = preset.split('x').map(Number)
    if (preset === 'auto') return t('desktop.windowSizeAuto')
    const text = t('desktop.windowSizeValue', { w, h })
    const isTooLarge = w > window.screen.availWidth || h > window.screen.availHeight
    return isTooLarge ? t('desktop.windowSizeShrinks', { size: text }) : text
  }

  return (
    <SelectField
      label={t('desktop.windowSize')}
      help={t('desktop.windowSizeHelp')}
      value={size}
      onChange={(event) => {
        const wanted = event.target.value as WindowSize
        setSize(wanted)
        hostWindow.setSize?.(wanted).then(setSize, () => setSize(size))
      }}
    >
      {WINDOW_SIZE_PRESETS.map((preset) => (
        <option key={preset} value={preset}>
          {labelOf(preset)}
        </option>
      ))}
    </SelectField>
  )
}

function VoicePanelBlock({ settings }: { settings: UserSettings }) {
  const { t } = useTranslation('settings')
  const language = useLanguage()
  const change = useChangeDesktopPrefs()
  const prefs = settings.desktop
  const toggleKeys = shortcutBindings(settings).toggleOverlay
  const percent = new Intl.NumberFormat(language, { style: 'percent' })
  return (
    <SettingsBlock id="desktop-voice-panel" title={t('desktop.overlayTitle')} description={t('desktop.overlayHelp')}>
      <SwitchRow
        label={t('desktop.overlayEnabled')}
        checked={prefs.voiceOverlay}
        onChange={(voiceOverlay) => change({ voiceOverlay })}
      />
      {prefs.voiceOverlay && (
        <>
          <RadioGroup
            label={t('desktop.overlayWhen')}
            value={prefs.voiceOverlayWhen}
            onValueChange={(voiceOverlayWhen) => change({ voiceOverlayWhen })}
            options={[
              {
                value: 'minimized',
                label: t('desktop.overlayWhenMinimized'),
                description: t('desktop.overlayWhenMinimizedHelp'),
              },
              {
                value: 'background',
                label: t('desktop.overlayWhenBackground'),
                description: t('desktop.overlayWhenBackgroundHelp'),
              },
            ]}
          />
          <SwitchRow
            label={t('desktop.overlaySpeakingOnly')}
            description={t('desktop.overlaySpeakingOnlyHelp')}
            checked={prefs.voiceOverlaySpeakingOnly}
            onChange={(voiceOverlaySpeakingOnly) => change({ voiceOverlaySpeakingOnly })}
          />
          <SettingRow
            label={t('desktop.overlayOpacity')}
            control={
              <DebouncedSlider
                label={t('desktop.overlayOpacity')}
                value={prefs.voiceOverlayOpacity}
                min={40}
                max={100}
                step={5}
                format={(value) => percent.format(value / 100)}
                onPreview={(voiceOverlayOpacity) => previewDesktopPrefs({ voiceOverlayOpacity })}
                onCommit={(voiceOverlayOpacity) => change({ voiceOverlayOpacity })}
              />
            }
          />
          {toggleKeys && (
            <p className="desk-note">{t('desktop.overlayHotkey', { keys: toggleKeys.map(keyLabel).join(' + ') })}</p>
          )}
          <p className="desk-note">{t('desktop.overlayGames')}</p>
          <div>
            <Button
              variant="secondary"
              size="sm"
              icon="refresh"
              onClick={() => desktopBridge?.overlay?.resetPosition()}
            >
              {t('desktop.overlayReset')}
            </Button>
          </div>
        </>
      )}
    </SettingsBlock>
  )
}
