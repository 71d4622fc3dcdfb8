/*
 * Edits the screen share preferences in one dialog that serves three modes: before a share, during
 * one, and as plain preferences. The values live in SharePrefsStore and not in the dialog, so a
 * change is stored at once, whichever button closes it. In live mode, changes of quality and
 * content hint are also passed on to the running share; in start mode, the stored values are
 * handed over when the share begins.
 */
import { Banner, Button, Modal, Segmented } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useStore } from 'zustand'
import { isDesktopApp } from '../../../core/host/config'
import {
  clampShareFps,
  isShareFps,
  isShareResolution,
  type ScreenShareOptions,
  SHARE_FPS,
  SHARE_RESOLUTIONS,
  type SharePrefs,
  SharePrefsStore,
  shareFpsOptions,
} from '../../../core/voice/screenShare'
import { SwitchRow } from '../../../shell/settingsKit'
import { setShareQuality, toggleScreenShare, voiceControllerIfLoaded } from '../runtime'
import type { ShareSettingsMode } from './shareSettings'
import './shareSettings.css'

interface ShareSettingsDialogProps {
  mode: ShareSettingsMode
  opts: ScreenShareOptions
  onClose: () => void
}

/** The settings for capturing and sending the user's screen. They apply to a running share at once. */
export function ShareSettingsDialog({ mode, opts, onClose }: ShareSettingsDialogProps) {
  const { t } = useTranslation('voice')
  const { hint, audio, resolution, fps } = useStore(SharePrefsStore)
  // The rates on offer depend on the resolution and on whether this is the desktop app; the others
  // stay visible but disabled.
  const fpsOptions = shareFpsOptions(resolution, isDesktopApp)

  // Merges the patch, brings the frame rate into range, stores the result, and then touches a
  // running share if there is one to change.
  function change(patch: Partial<SharePrefs>) {
    const next = { hint, audio, resolution, fps, ...patch }
    // Needed even if the patch holds just a resolution, because the rate chosen before may not be
    // allowed with the new one.
    next.fps = clampShareFps(next.resolution, next.fps, isDesktopApp)
    SharePrefsStore.getState().set(next)
    if (mode !== 'live') return
    // Resolution and rate go together, and from `next`, so the share gets the clamped rate and not
    // the one asked for. Audio has no such step: during a share its switch is merely stored.
    if (patch.resolution || patch.fps) void setShareQuality(next.resolution, next.fps)
    if (patch.hint) voiceControllerIfLoaded()?.setShareContentHint(patch.hint)
  }
  /** Nothing slow may come between this click and the capture, or the browser will not show its dialog. */
  function start() {
    // Both calls run in the click itself with nothing awaited between them. `opts` is spread first
    // below, so the values chosen here win over the same fields in it, and the rate is clamped
    // again because the stored one may not have passed through change.
    onClose()
    void toggleScreenShare({
      ...opts,
      contentHint: hint,
      audio,
      resolution,
      fps: clampShareFps(resolution, fps, isDesktopApp),
      picked: true,
    })
  }
  function stop() {
    onClose()
    // Called without options, since the stop button is offered in live mode only, where the toggle
    // ends the share.
    void toggleScreenShare()
  }

  const done = <Button onClick={onClose}>{t('share.done')}</Button>
  // The Record type makes a new mode fail to compile until it has a footer.
  const footer: Record<ShareSettingsMode, ReactNode> = {
    start: (
      <>
        <Button variant="ghost" onClick={onClose}>
          {t('share.cancel')}
        </Button>
        <Button icon="screen-share" onClick={start}>
          {t('share.start')}
        </Button>
      </>
    ),
    live: (
      <>
        <Button variant="danger-ghost" icon="screen-share" onClick={stop}>
          {t('share.stop')}
        </Button>
        {done}
      </>
    ),
    prefs: done,
  }
  // The modal is open for as long as it is mounted, so closing relies on the parent removing it in
  // onClose. The description's key is built from the mode, so each mode needs its own hint text.
  return (
    <Modal
      open
      onOpenChange={onClose}
      size="sm"
      title={t('share.title')}
      description={t(`share.${mode}Hint`)}
      footer={footer[mode]}
    >
      <div className="share-settings">
        <Row label={t('share.quality')}>
          <Segmented
            label={t('share.quality')}
            value={resolution}
            onValueChange={(value) => isShareResolution(value) && change({ resolution: value })}
            options={SHARE_RESOLUTIONS.map((value) => ({
              value,
              label: value === 'source' ? t('share.source') : value,
            }))}
          />
        </Row>
        <Row label={t('share.fps')} caption={isDesktopApp ? null : t('share.fps60Desktop')}>
          <Segmented
            label={t('share.fps')}
            value={String(fps)}
            onValueChange={(value) => isShareFps(Number(value)) && change({ fps: Number(value) as SharePrefs['fps'] })}
            options={SHARE_FPS.map((value) => ({
              value: String(value),
              label: value,
              disabled: !fpsOptions.includes(value),
            }))}
          />
        </Row>
        <Row label={t('share.content')}>
          <Segmented
            label={t('share.content')}
            value={hint}
            onValueChange={(value) => change({ hint: value })}
            options={[
              { value: 'motion', label: t('dock.hintMotion') },
              { value: 'detail', label: t('dock.hintDetail') },
            ]}
          />
        </Row>
        <SwitchRow
          label={t('share.audio')}
          description={t(mode === 'live' ? 'share.audioNext' : 'share.audioHelp')}
          checked={audio}
          onChange={(on) => change({ audio: on })}
        />
        {mode === 'start' && <Banner icon="shield">{t('share.privacy')}</Banner>}
      </div>
    </Modal>
  )
}

/**
 * The visible label is hidden from screen readers because the control inside carries the same text
 * as its own label and it would be read twice.
 */
function Row({ label, caption, children }: { label: string; caption?: string | null; children: ReactNode }) {
  return (
    <div className="share-row">
      <div className="qv-t-label" aria-hidden="true">
        {label}
      </div>
      {children}
      {caption && <div className="qv-t-caption qv-c-3">{caption}</div>}
    </div>
  )
}
