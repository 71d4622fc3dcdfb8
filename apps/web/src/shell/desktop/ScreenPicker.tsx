/*
 * Shows the screens and windows that the host can capture, and starts or completes a screen share
 * with the one chosen. ScreenPicker owns the tab and the choice, while SourceGrid only displays
 * the sources of the current tab and reports clicks and keys back. ShareControls writes quality
 * and sound straight to SharePrefsStore, from which start() reads them at the moment of sharing.
 * The host must accept the source before the dialog closes and the voice service is called.
 */
import type { ScreenSource } from '@kelva/shared/desktopBridge'
import { Banner, Button, Icon, Modal, Segmented, Switch, Tabs } from '@kelva/ui'
import { focusItem } from '@kelva/ui/rovingFocus'
import { type KeyboardEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useStore } from 'zustand'
import { loadFeatureService } from '../../core/frame/featureServices'
import { desktopBridge } from '../../core/host/config'
import {
  isShareFps,
  isShareResolution,
  SHARE_FPS,
  SHARE_RESOLUTIONS,
  SharePrefsStore,
} from '../../core/voice/screenShare'
import { SettingRow } from '../settingsKit/layout'
import { useScreenPicker } from './hostState'
import { cancelScreenPicker, closeScreenPicker, useScreenSources } from './screenSources'
import './screenPicker.css'

type Tab = 'screens' | 'windows'

/**
 * Ties each tab to the kind of source it lists. The grid and the lookup of the selected source
 * both filter through this, so they agree on what is visible.
 */
const TAB_KINDS = { screens: 'screen', windows: 'window' } as const
/**
 * Down and right step forwards, up and left backwards, by list order rather than by grid row. Any
 * other key gives undefined, which move() leaves to the browser.
 */
const STEPS: Record<string, 1 | -1> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

const isWindows = desktopBridge?.platform === 'win32'
const isMac = desktopBridge?.platform === 'darwin'

/** Lets the user choose the screen or window that others are going to see. */
export function ScreenPicker() {
  const { t } = useTranslation('desktop')
  const sources = useScreenSources()
  const [tab, setTab] = useState<Tab>('screens')
  // Survives a change of tab: a window picked earlier is selected again when the user returns to
  // its tab. Null until the first explicit choice.
  const [chosenId, setChosenId] = useState<string | null>(null)
  const [isStarting, setIsStarting] = useState(false)
  // Nothing chosen means the first screen.
  const selectedId = chosenId ?? sources?.find(({ kind }) => kind === 'screen')?.id ?? null
  // A choice from another tab of the dialog is not visible, and must not be shared.
  const selected = sources?.find(({ id, kind }) => id === selectedId && kind === TAB_KINDS[tab]) ?? null

  async function start(source: ScreenSource) {
    // A double click on a source calls this without passing through the start button, so the
    // button's loading state alone would not prevent a second start.
    if (!desktopBridge || isStarting) return
    // One snapshot serves the whole start, so a setting changed while the host is answering does
    // not affect this share.
    const prefs = SharePrefsStore.getState()
    // The saved wish for sound is left as it is on other systems, but it is sent as false there.
    const audio = isWindows && prefs.audio
    setIsStarting(true)
    try {
      await desktopBridge.screen.select({ sourceId: source.id, audio })
    } catch {
      return // The host refused the choice; another one, or none, is up to the user.
    } finally {
      // Runs after a refusal too, before the early return takes effect, so the dialog stays open
      // with a usable button.
      setIsStarting(false)
    }
    // Read before the dialog is closed, because the closed state has empty options and fromRequest
    // set to false.
    const { opts, fromRequest } = useScreenPicker.getState()
    closeScreenPicker()
    // If the service cannot be loaded, voice is null and both calls below are skipped without an
    // error.
    const voice = await loadFeatureService('voice').catch(() => null)
    const { resolution, fps } = prefs
    // For a request from the host the capture has already begun, so only the quality remains to be
    // applied. Toggling here would act on the share a second time.
    if (fromRequest) voice?.applyShareQualityWhenLive(resolution, fps)
    else {
      // A hint given by the caller wins. Otherwise a window is treated as detail, such as text,
      // and a whole screen as motion.
      const contentHint = opts.contentHint ?? (source.kind === 'window' ? 'detail' : 'motion')
      // The spread comes first, so the values settled here replace fields of the same name in
      // opts.
      voice?.toggleScreenShare({ ...opts, audio, resolution, fps, contentHint, picked: true })
    }
  }

  return (
    <Modal
      open
      size="xl"
      title={t('picker.title')}
      className="screen-picker"
      onOpenChange={(open) => !open && cancelScreenPicker()}
      footer={
        <>
          <Button variant="ghost" onClick={cancelScreenPicker}>
            {t('picker.cancel')}
          </Button>
          <Button
            icon="screen-share"
            loading={isStarting}
            disabled={!selected}
            onClick={() => selected && start(selected)}
          >
            {t('picker.start')}
          </Button>
        </>
      }
    >
      <Tabs
        label={t('picker.title')}
        idPrefix="screen-picker"
        value={tab}
        onValueChange={setTab}
        items={[
          { value: 'screens', label: t('picker.screens') },
          { value: 'windows', label: t('picker.windows') },
        ]}
      />
      <div
        role="tabpanel"
        id={`screen-picker-panel-${tab}`}
        aria-labelledby={`screen-picker-tab-${tab}`}
        className="screen-picker-panel"
      >
        <SourceGrid
          tab={tab}
          sources={sources?.filter(({ kind }) => kind === TAB_KINDS[tab])}
          selectedId={selectedId}
          onSelect={setChosenId}
          onStart={start}
        />
        {isMac && sources?.every(({ thumbnail }) => !thumbnail) && (
          <p className="qv-t-caption qv-c-3">{t('picker.permission')}</p>
        )}
      </div>
      <ShareControls />
      <Banner icon="shield" live="off">
        {t('picker.privacy')}
      </Banner>
    </Modal>
  )
}

interface SourceGridProps {
  tab: Tab
  sources: ScreenSource[] | undefined
  selectedId: string | null
  onSelect: (id: string) => void
  onStart: (source: ScreenSource) => void
}

function SourceGrid({ tab, sources, selectedId, onSelect, onStart }: SourceGridProps) {
  const { t } = useTranslation('desktop')
  if (!sources || sources.length === 0) {
    // Undefined means that the sources have not arrived yet, while an empty list means that there
    // are none of this kind.
    const state = !sources ? 'loading' : tab === 'screens' ? 'noScreens' : 'noWindows'
    return (
      <p role="status" className="screen-picker-empty qv-c-3">
        {t(`picker.${state}`)}
      </p>
    )
  }

  function move(event: KeyboardEvent<HTMLElement>, index: number) {
    const step = STEPS[event.key]
    // Adding the length keeps the remainder from going negative, so the ends wrap: with 3 sources,
    // a step back from index 0 gives (0 - 1 + 3) % 3 = 2.
    const next = step && (index + step + sources!.length) % sources!.length
    // Compared with undefined because 0 is a valid target, namely the first source.
    if (next === undefined) return
    event.preventDefault()
    // Selection and focus move together, as is usual in a radio group.
    onSelect(sources![next]!.id)
    focusItem(event.currentTarget, next)
  }

  // Gives -1 when the selected source is on the other tab. No radio is checked then, but the first
  // one keeps tabIndex 0, so the grid can still be reached with Tab.
  const selectedIndex = sources.findIndex(({ id }) => id === selectedId)
  return (
    <div role="radiogroup" aria-label={t(`picker.${tab}`)} className="screen-picker-grid">
      {sources.map((source, index) => (
        <button
          key={source.id}
          type="button"
          role="radio"
          aria-checked={index === selectedIndex}
          tabIndex={index === Math.max(0, selectedIndex) ? 0 : -1}
          className="screen-source"
          onClick={() => onSelect(source.id)}
          onDoubleClick={() => onStart(source)}
          onKeyDown={(event) => move(event, index)}
        >
          {source.thumbnail ? (
            <img src={source.thumbnail} alt="" className="screen-source-view" />
          ) : (
            <span className="screen-source-view">
              <Icon name={source.kind === 'screen' ? 'monitor' : 'popout'} size={28} />
            </span>
          )}
          <span className="screen-source-name">
            {source.appIcon && <img src={source.appIcon} alt="" width={16} height={16} />}
            <span>{source.kind === 'screen' ? t('picker.screenN', { n: index + 1 }) : source.name}</span>
          </span>
        </button>
      ))}
    </div>
  )
}

function ShareControls() {
  const { t } = useTranslation('desktop')
  const { audio, resolution, fps, set } = useStore(SharePrefsStore)
  return (
    <div className="screen-picker-controls">
      <SettingRow
        label={t('picker.audio')}
        description={t(isWindows ? 'picker.audioHelp' : 'picker.audioUnavailable')}
        control={
          <Switch
            label={t('picker.audio')}
            checked={isWindows && audio}
            disabled={!isWindows}
            onCheckedChange={(wanted) => set({ audio: wanted })}
          />
        }
      />
      <SettingRow
        label={t('picker.resolution')}
        control={
          <Segmented
            label={t('picker.resolution')}
            value={resolution}
            options={SHARE_RESOLUTIONS.map((value) => ({
              value,
              label: value === 'source' ? t('picker.source') : value,
            }))}
            onValueChange={(value) => isShareResolution(value) && set({ resolution: value })}
          />
        }
      />
      <SettingRow
        label={t('picker.fps')}
        control={
          <Segmented
            label={t('picker.fps')}
            value={String(fps)}
            options={SHARE_FPS.map(String)}
            onValueChange={(value) => isShareFps(Number(value)) && set({ fps: Number(value) as typeof fps })}
          />
        }
      />
    </div>
  )
}
