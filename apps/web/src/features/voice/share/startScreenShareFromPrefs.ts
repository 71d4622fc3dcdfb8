import { SharePrefsStore } from '../../../core/voice/screenShare'
import { toggleScreenShare } from '../runtime'

/** Shares the screen as the user did it last, or stops a share that runs. */
export function startScreenShareFromPrefs(): void {
  const { hint, audio, resolution, fps } = SharePrefsStore.getState()
  void toggleScreenShare({ contentHint: hint, audio, resolution, fps })
}
