/** The user's own camera and screen. The session's state follows the room's tracks, whatever has changed them. */

import type { VoicePrefs } from '@kelva/contract/userSettings'
import {
  createLocalScreenTracks,
  createLocalVideoTrack,
  type LocalTrack,
  type LocalTrackPublication,
  type Room,
  Track,
  type TrackPublishOptions,
  VideoPreset,
  VideoPresets,
} from 'livekit-client'
import { mediaErrorKind, refreshDeviceLists, resolveSavedDevice } from '../../../core/voice/devices'
import { emitVoiceNotice } from '../../../core/voice/notices'
import { currentVoicePrefs } from '../../../core/voice/prefs'
import {
  type ScreenShareOptions,
  type ShareFps,
  type SharePrefs,
  type ShareResolution,
  sharePreset,
} from '../../../core/voice/screenShare'
import { patchVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import type { VoiceEngine } from './parts'

/**
 * Switches the camera and the screen share in the engine's current room. Each change keeps the
 * room it began with and compares it with the engine's after waiting, because the user may have
 * left or moved meanwhile. Results are not assumed: syncOwn reads the publications back from the
 * room and writes them to the session.
 */
export class OwnVideo {
  /** Changes run one after another: switching off waits for a camera that is still being opened. */
  private cameraChange: Promise<void> = Promise.resolve()
  /**
   * True from the request for a share until it is published or has failed. Meanwhile further calls
   * of setScreenShare return without effect.
   */
  private isPickingScreen = false
  /** Cameras and screens that are still being published, so that the room does not list them yet. */
  private readonly underway = new Set<LocalTrack>()

  constructor(private readonly engine: VoiceEngine) {}

  // ── Camera ────────────────────────────────────────────────────────────────────────────────────────────────────────

  setCamera(on: boolean): Promise<void> {
    const room = this.roomFor(on)
    if (!room) return Promise.resolve()
    // Only switching on needs the grant, so a camera can still be switched off after the
    // permission is gone.
    if (on && !this.engine.connection?.grants.canVideo) {
      emitVoiceNotice({ kind: 'no-permission', reason: 'video' })
      return Promise.resolve()
    }
    // switchCamera handles a failed camera itself, so one failure does not keep later changes in
    // the chain from running.
    this.cameraChange = this.cameraChange.then(() => this.switchCamera(room, on))
    return this.cameraChange
  }

  private async switchCamera(room: Room, on: boolean): Promise<void> {
    // The request may have waited in the chain while the room was closed or replaced.
    if (room !== this.engine.room) return
    try {
      // A camera that was published before is only muted and unmuted. Without a publication,
      // switching on opens a device and switching off has nothing to do.
      const publication = room.localParticipant.getTrackPublication(Track.Source.Camera)
      if (publication) await (on ? publication.unmute() : publication.mute())
      else if (on) await this.publishCamera(room)
      if (room === this.engine.room) patchVoiceSession({ cameraIssue: null })
    } catch (error) {
      if (room !== this.engine.room) return
      // If the connection was lost, the camera did not fail.
      if (useVoiceSessionStore.getState().status === 'connected') {
        const cameraIssue = mediaErrorKind(error)
        patchVoiceSession({ cameraIssue })
        emitVoiceNotice({ kind: `camera-${cameraIssue}` })
      }
    }
    // Runs after success and failure alike: if muting failed, the session goes on showing the
    // camera as on.
    this.syncOwn()
  }

  private async publishCamera(room: Room): Promise<void> {
    const deviceId = await resolveSavedDevice('videoinput', currentVoicePrefs().cameraDeviceId)
    // Without a saved device the property is left out, and the browser chooses the camera.
    const track = await createLocalVideoTrack({
      ...(deviceId && { deviceId }),
      resolution: VideoPresets.h720.resolution,
    })
    // Browsers reveal the names of devices only once capture is permitted, so the lists are read
    // again now.
    refreshDeviceLists()
    // A user who left while the browser was asking must not have a running camera.
    if (room !== this.engine.room || !this.engine.connection?.grants.canVideo) {
      track.stop()
      return
    }
    // Three sizes are sent: 720p as the full picture, with 180p and 360p for viewers who need
    // less.
    await this.publish(room, [track], {
      source: Track.Source.Camera,
      simulcast: true,
      videoEncoding: { ...VideoPresets.h720.encoding, priority: 'low' },
      videoSimulcastLayers: [VideoPresets.h180, VideoPresets.h360],
    })
  }

  applySettings(previous: VoicePrefs): void {
    const { cameraDeviceId } = currentVoicePrefs()
    if (cameraDeviceId === previous.cameraDeviceId) return
    // Uses the same chain as setCamera, so the device is not exchanged while a camera is still
    // being opened or muted.
    this.cameraChange = this.cameraChange.then(async () => {
      const deviceId = await resolveSavedDevice('videoinput', cameraDeviceId)
      const { room } = this.engine
      // Without a published camera there is nothing to exchange; publishCamera reads the saved
      // device when it is next needed.
      if (!room?.localParticipant.getTrackPublication(Track.Source.Camera)) return
      const switchTo = (id: string, isExact: boolean) => room.switchActiveDevice('videoinput', id, isExact)
      // The client closes the old camera first; if the new one cannot be opened, any other is used.
      await switchTo(deviceId ?? 'default', deviceId !== null)
        .catch(() => switchTo('default', false))
        .catch(() => {})
      // Another device means another media track, which the session's record of the user has to
      // take over.
      this.engine.remoteAudio.syncParticipant(room.localParticipant)
    })
  }

  // ── Screen ────────────────────────────────────────────────────────────────────────────────────────────────────────

  async setScreenShare(on: boolean, options: ScreenShareOptions = {}): Promise<void> {
    const room = this.roomFor(on)
    if (!room || this.isPickingScreen) return
    if (on && !this.engine.connection?.grants.canStream) {
      emitVoiceNotice({ kind: 'no-permission', reason: 'stream' })
      return
    }
    // Checked before the browser's dialog opens, so a running share is not joined by a second one.
    if (on && this.screenTrack) return
    // Set before the first wait, so that a second click cannot open another dialog.
    this.isPickingScreen = on
    try {
      if (on) await this.publishScreen(room, options)
      else await stopScreen(room)
    } catch (error) {
      // Cancelling the browser's own dialog is no failure.
      if (room === this.engine.room && mediaErrorKind(error) !== 'denied') emitVoiceNotice({ kind: 'screen-failed' })
    } finally {
      this.isPickingScreen = false
    }
    this.syncOwn()
  }

  /** The browser shows its dialog only right after the click, so nothing may delay the capture. */
  private async publishScreen(room: Room, options: ScreenShareOptions): Promise<void> {
    const { audio = true, contentHint = 'motion', resolution = '1080p', fps = 30 } = options
    const { resolution: size, encoding, lowLayer } = sharePreset(resolution, fps)
    // For a size without limits, the media client would leave out the frame rate as well.
    const video: { displaySurface?: 'monitor'; frameRate: number } = { frameRate: fps }
    const tracks = await createLocalScreenTracks({
      audio,
      video,
      resolution: size,
      systemAudio: 'include',
      selfBrowserSurface: 'exclude',
      surfaceSwitching: 'include',
    })
    // The dialog can stay open for long. If the room has changed by then, the capture is closed,
    // not published elsewhere.
    if (room !== this.engine.room) {
      for (const track of tracks) track.stop()
      return
    }
    if (tracks[0] && 'contentHint' in tracks[0].mediaStreamTrack) tracks[0].mediaStreamTrack.contentHint = contentHint
    // Written before publishing, so the session already names the quality when the share appears.
    patchVoiceSession({ shareQuality: { resolution, fps } })
    const { width, height, maxBitrate, maxFramerate } = lowLayer
    await this.publish(room, tracks, {
      simulcast: true,
      screenShareEncoding: { ...encoding, priority: 'low' },
      screenShareSimulcastLayers: [new VideoPreset(width, height, maxBitrate, maxFramerate, 'low')],
    })
    if (room === this.engine.room) this.engine.deps.sounds.play('stream')
  }

  /**
   * Changes a running share without a new dialog: first the capture's limits, then the limits of
   * each size that is sent. Returns false if no live share exists or if it was replaced during the
   * waits, and records the quality only when it returns true.
   */
  async setShareQuality(resolution: ShareResolution, fps: ShareFps): Promise<boolean> {
    const track = this.screenTrack
    if (track?.mediaStreamTrack.readyState !== 'live') return false
    const { resolution: size, encoding, lowLayer } = sharePreset(resolution, fps)
    // A size of 0 means no limit. Spreading false adds nothing, and since new constraints replace
    // the earlier ones, a previous limit on the size is lifted.
    const limits = size.width > 0 && { width: { max: size.width }, height: { max: size.height } }
    // Browsers may refuse either; the share then continues unchanged.
    await track.mediaStreamTrack.applyConstraints({ frameRate: { max: fps }, ...limits }).catch(() => {})
    const parameters = track.sender?.getParameters()
    if (track.sender && parameters?.encodings?.length) {
      const scaleOf = ({ scaleResolutionDownBy = 1 }: RTCRtpEncodingParameters) => scaleResolutionDownBy
      // The smallest scale is the largest picture, wherever it stands in the list. With scales 1.5
      // and none, the second counts as 1 and becomes the top; on a tie the earlier entry stays.
      const top = parameters.encodings.reduce((best, layer) => (scaleOf(layer) < scaleOf(best) ? layer : best))
      for (const layer of parameters.encodings) {
        const { maxBitrate, maxFramerate } = layer === top ? encoding : lowLayer
        // Changed in place, because the sender accepts only the parameters object that it has just
        // handed out.
        Object.assign(layer, { maxBitrate, maxFramerate })
      }
      await track.sender.setParameters(parameters).catch(() => {})
    }
    // The share may have ended or been replaced while the browser answered; the quality then
    // belongs to no current share.
    if (track !== this.screenTrack) return false
    patchVoiceSession({ shareQuality: { resolution, fps } })
    return true
  }

  setShareContentHint(hint: SharePrefs['hint']): void {
    const track = this.screenTrack?.mediaStreamTrack
    if (track && 'contentHint' in track) track.contentHint = hint
  }

  /**
   * Read from the room on each use, so no stored reference can outlast the share.
   */
  private get screenTrack(): LocalTrack | undefined {
    return this.engine.room?.localParticipant.getTrackPublication(Track.Source.ScreenShare)?.track
  }

  /** Publishes all tracks together; if one fails, none stays open. */
  private async publish(room: Room, tracks: LocalTrack[], options: TrackPublishOptions): Promise<void> {
    // Registered before publishing starts, so that reset can close the tracks at any point of the
    // wait.
    for (const track of tracks) this.underway.add(track)
    try {
      await Promise.all(tracks.map((track) => room.localParticipant.publishTrack(track, options)))
    } catch (error) {
      // The first failure rejects the whole group, while other tracks may already be published.
      // All are withdrawn before the caller learns of the error.
      await withdraw(room, tracks)
      throw error
    } finally {
      for (const track of tracks) this.underway.delete(track)
    }
  }

  // ── The session's state ─────────────────────────────────────────────────────────────────────────────────────────

  /** Ended by the browser's own controls, by the system, or because the device was removed. */
  localTrackUnpublished({ track }: LocalTrackPublication): void {
    // A live track is only being published again.
    if (track?.mediaStreamTrack.readyState !== 'live') this.syncOwn()
  }

  applyGrants(): void {
    const { room, connection } = this.engine
    if (!room || !connection) return
    const camera = room.localParticipant.getTrackPublication(Track.Source.Camera)?.track
    // The camera is withdrawn, not muted, so that the device closes. Switching it on later
    // publishes a new track, which checks the grant again.
    if (camera && !connection.grants.canVideo) {
      void withdraw(room, [camera]).then(() => this.syncOwn())
    }
    if (this.screenTrack && !connection.grants.canStream) {
      void stopScreen(room).then(() => this.syncOwn())
    }
  }

  reset(): void {
    // Covers only tracks that the room does not list yet. A camera whose publication is still
    // pending would otherwise keep running after the room is gone.
    for (const track of this.underway) track.stop()
    this.show(false, false)
  }

  syncOwn(): void {
    const { room } = this.engine
    if (!room) return
    const camera = room.localParticipant.getTrackPublication(Track.Source.Camera)
    // A missing publication gives undefined, which is not false, so the camera counts as on only
    // when it is published and not muted.
    this.show(camera?.isMuted === false, this.screenTrack !== undefined)
  }

  private show(cameraOn: boolean, sharing: boolean): void {
    // Read before the patch, to compare the old state with the new. Without a difference nothing
    // is reported, so syncOwn can be called freely.
    const session = useVoiceSessionStore.getState()
    patchVoiceSession({ cameraOn, sharing })
    if (cameraOn !== session.cameraOn || sharing !== session.sharing) this.engine.reportState()
  }

  /** Nothing new can be shared during a lost connection, but stopping is always possible. */
  private roomFor(on: boolean): Room | null {
    return !on || useVoiceSessionStore.getState().status === 'connected' ? this.engine.room : null
  }
}

/**
 * Stopping comes first and closes the devices at once, whatever the connection does. Unpublishing
 * may fail in a lost room, and one failure must not hide the others.
 */
async function withdraw(room: Room, tracks: LocalTrack[]): Promise<void> {
  for (const track of tracks) track.stop()
  await Promise.allSettled(tracks.map((track) => room.localParticipant.unpublishTrack(track)))
}

async function stopScreen(room: Room): Promise<void> {
  // The sound of a share is a separate publication and would go on if only the picture were
  // stopped. A source without a track is skipped.
  const sources = [Track.Source.ScreenShare, Track.Source.ScreenShareAudio]
  await withdraw(
    room,
    sources.flatMap((source) => room.localParticipant.getTrackPublication(source)?.track ?? []),
  )
}
