/*
 * Draws the panel of a voice connection: a status line, the place it leads to and a row of call
 * buttons. It keeps no state of its own: what is on or off comes in through props and presses go
 * out through callbacks, so a toggle changes its look only when the caller passes new props. The
 * main component fills in the defaults for state and quality and works out whether the connection
 * is weak, then hands these to the status line. The place and the actions read the same props as
 * they came and set their own defaults.
 */
import type { ReactNode } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { Badge } from '../Badge/Badge'
import { ConnectionQuality } from '../ConnectionQuality/ConnectionQuality'
import { IconButton, type IconButtonProps } from '../IconButton/IconButton'
import { type RenderLink, UiLink } from '../Link/Link'
import { Tooltip } from '../Tooltip/Tooltip'
import './VoiceConnected.css'

export interface VoiceConnectedProps {
  room: string
  /** Whom the room belongs to. */
  community?: string | null
  /** Round trip in ms. */
  ping?: number | null
  /**
   * Counts only while connected; in the other states the bars ignore it.
   */
  quality?: 'good' | 'fair' | 'poor'
  state?: 'connected' | 'connecting' | 'reconnecting' | 'failed'
  /** Replaces the state while connected. */
  warning?: string | null
  /** Explains the state, in a tooltip. */
  detail?: ReactNode
  recording?: boolean
  /**
   * Left out, it counts as on, so the first press asks for `false`.
   */
  noiseSuppression?: boolean
  /**
   * Receives the value to change to. The camera and share callbacks are not told theirs, so the
   * caller has to flip those itself.
   */
  onToggleNoise?: (on: boolean) => void
  cameraOn?: boolean
  onToggleCamera?: () => void
  cameraDisabled?: boolean
  sharing?: boolean
  onToggleShare?: () => void
  shareDisabled?: boolean
  /** Why the screen cannot be shared. Its button says so, and still answers a press. */
  shareHint?: string | null
  /** Replaces the general activity button; null for none. */
  activity?: ReactNode
  onActivity?: () => void
  /** Why there is no activity. */
  activityHint?: string | null
  onDisconnect?: () => void
  /** With it, a connection that failed can be tried again. */
  onRetry?: () => void
  /**
   * Makes the place a link and takes precedence over the plain button for `onOpenRoom`, which then
   * runs on the link's click.
   */
  roomHref?: string
  renderLink?: RenderLink
  onOpenRoom?: () => void
  /** With it, a button opens the page of the room or call. */
  onOpenView?: () => void
  openViewLabel?: string
}

/** The voice connection at a glance: how good it is, where it leads and what can be done with it. */
export function VoiceConnected(props: VoiceConnectedProps) {
  const { state = 'connected', quality = 'good', warning, onOpenView, openViewLabel, onRetry } = props
  const { noiseSuppression = true, onToggleNoise } = props
  const text = useUiText()
  // Only a standing connection can be weak: good quality with a warning is weak, while the same
  // warning during `reconnecting` is not. An empty warning does not count.
  const isWeak = state === 'connected' && (quality === 'poor' || Boolean(warning))
  return (
    <section
      aria-label={text('voice.conn.label')}
      className={joinClassNames('qv-vconn', state !== 'connected' && `is-${state}`, isWeak && 'is-weak')}
    >
      <div className="qv-vconn-head">
        <div className="qv-vconn-text">
          <Status {...props} state={state} quality={quality} isWeak={isWeak} />
          <Place {...props} />
        </div>
        {onOpenView && (
          <IconButton
            icon="popout"
            size="sm"
            label={openViewLabel ?? text('voice.conn.openView')}
            onClick={onOpenView}
          />
        )}
        {state === 'failed' && onRetry ? (
          <IconButton icon="refresh" size="sm" label={text('voice.conn.retry')} onClick={onRetry} />
        ) : (
          <IconButton
            icon="noise"
            size="sm"
            label={text('voice.conn.noise')}
            active={noiseSuppression}
            onClick={() => onToggleNoise?.(!noiseSuppression)}
          />
        )}
      </div>
      <Actions {...props} />
    </section>
  )
}

/**
 * State and quality are required here because the caller has already applied their defaults. The
 * state becomes part of a text key, so it must not be undefined.
 */
type StatusProps = VoiceConnectedProps & Required<Pick<VoiceConnectedProps, 'state' | 'quality'>> & { isWeak: boolean }

function Status({ state, quality, warning, detail, ping, recording, isWeak }: StatusProps) {
  const text = useUiText()
  const isConnected = state === 'connected'
  // Without a connection the last reported quality would mislead, so it is ignored: `failed` with
  // quality `good` gives `poor`, and both connecting states give `fair`.
  const level = state === 'failed' ? 'poor' : isConnected ? quality : 'fair'
  // Built once, as it appears either bare or inside the tooltip. It takes the focus only when
  // there is a detail, so that the keyboard can reach the tooltip without gaining an empty stop
  // otherwise. The text is the warning if connected, then the weak text, then the text of the
  // state.
  const line = (
    <span className="qv-vconn-state" tabIndex={detail ? 0 : undefined}>
      <ConnectionQuality level={level} />
      <span className="qv-truncate">{(isConnected && warning) || text(`voice.conn.${isWeak ? 'weak' : state}`)}</span>
    </span>
  )
  return (
    <div className="qv-vconn-status">
      <div className="qv-vconn-facts">
        <div role="status">
          {detail ? (
            <Tooltip content={detail} side="top" align="start">
              {line}
            </Tooltip>
          ) : (
            line
          )}
        </div>
        {recording && (
          <Badge tone="live" title={text('voice.recordingLabel')}>
            {text('voice.recording')}
          </Badge>
        )}
      </div>
      {/* Outside the status, which is announced: a value that changes every other second must not be read out. */}
      {isConnected && typeof ping === 'number' && (
        <span className="qv-vconn-ping">{`· ${text('voice.conn.ping', { ms: Math.round(ping) })}`}</span>
      )}
    </div>
  )
}

function Place({ room, community, roomHref, renderLink, onOpenRoom }: VoiceConnectedProps) {
  const text = useUiText()
  // An empty or null community leaves the room alone, without a dangling slash.
  const place = community ? `${room} / ${community}` : room
  // Shared by the link and the button. The plain text below does without the title, since it opens
  // nothing.
  const look = { className: 'qv-vconn-place qv-truncate', title: text('voice.conn.openRoom', { room }) }
  // Compared with undefined and not tested for truth, so even an empty address gives a link.
  if (roomHref !== undefined) {
    return (
      <UiLink {...look} href={roomHref} renderLink={renderLink} onClick={onOpenRoom}>
        {place}
      </UiLink>
    )
  }
  if (!onOpenRoom) return <span className="qv-vconn-place qv-truncate">{place}</span>
  return (
    <button type="button" {...look} onClick={onOpenRoom}>
      {place}
    </button>
  )
}

function Actions(props: VoiceConnectedProps) {
  const { cameraOn = false, onToggleCamera, cameraDisabled, onDisconnect } = props
  const { sharing = false, onToggleShare, shareDisabled, shareHint } = props
  const { activity, onActivity, activityHint } = props
  const text = useUiText()
  // Kept in one place because the normal button and its unavailable form must have the same icon,
  // label and action. `as const` keeps the icon a literal type instead of a plain string.
  const share = { icon: 'screen-share', label: text('voice.conn.share'), onClick: onToggleShare } as const
  // Used only when `activity` is undefined; null is a value here and leaves the place empty. A
  // hint goes before `onActivity`: with both, the button appears in its unavailable form but keeps
  // the action. With neither, there is no button.
  const general = { icon: 'activity', label: text('voice.conn.activity'), onClick: onActivity } as const
  return (
    <div className="qv-vconn-actions">
      <IconButton
        icon={cameraOn ? 'camera' : 'camera-off'}
        label={text('voice.conn.camera')}
        active={cameraOn}
        disabled={cameraDisabled}
        onClick={onToggleCamera}
      />
      {shareHint ? (
        <Unavailable {...share} hint={shareHint} />
      ) : (
        <IconButton {...share} active={sharing} disabled={shareDisabled} />
      )}
      {activity}
      {activity === undefined && activityHint && <Unavailable {...general} hint={activityHint} />}
      {activity === undefined && !activityHint && onActivity && <IconButton {...general} />}
      <IconButton
        icon="leave-call"
        label={text('voice.conn.disconnect')}
        className="qv-vconn-leave"
        onClick={onDisconnect}
      />
    </div>
  )
}

/**
 * Marks the button with `aria-disabled` instead of `disabled`, because a truly disabled button
 * takes no focus and no click. This way the keyboard can reach the reason, and a press still runs
 * the `onClick` passed in.
 */
function Unavailable({ hint, ...button }: IconButtonProps & { hint: string }) {
  return (
    <Tooltip content={hint}>
      <IconButton {...button} nativeTitle={false} aria-disabled />
    </Tooltip>
  )
}
