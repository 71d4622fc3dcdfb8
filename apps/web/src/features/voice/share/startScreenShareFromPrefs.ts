import { SharePrefsStore } from '../../../core/voice/screenShare'
import { toggleScreenShare } from '../runtime'

/** Shares the screen with the last settings, or stops a running share. */
export function startScreenShareFromPrefs(): void {
  const { hint, audio, resolution, fps } = SharePrefsStore.getState()
  void toggleScreenShare({ contentHint: hint, audio, resolution, fps })
}
