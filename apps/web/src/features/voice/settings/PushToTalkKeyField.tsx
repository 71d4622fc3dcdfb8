/*
 * Shows the current push-to-talk binding and lets the user record, replace or clear it. The button
 * flips isRecording, which arms the keyboard and mouse listeners in useKeyRecording; the first
 * usable input comes back through its callback, ends the recording and is saved. The shown binding
 * is read from the gateway store, not from local state.
 */
import { Button, Keycap, useToast } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  keyLabel,
  mouseButtonKey,
  pushToTalkKeys,
  pushToTalkKeysFromEvent,
  setPushToTalkKeys,
} from '../../../core/frame/keybinds'
import { useGatewayStore } from '../../../core/realtime/store'
import { apiErrorText } from '../../../core/server/errorTexts'
import { useKeyCapture } from '../../../shell/keyboard/useKeyCapture'
import { SettingRow } from '../../../shell/settingsKit'

/** The key or mouse button that opens the microphone while it is held. */
export function PushToTalkKeyField() {
  const { t } = useTranslation('voice')
  const { t: settingsText } = useTranslation('settings')
  const { toast } = useToast()
  const settings = useGatewayStore((state) => state.settings)
  const keys = pushToTalkKeys(settings)
  const [isRecording, setIsRecording] = useState(false)

  // Passing null clears the binding. A failure ends in a toast and is not thrown on, so callers
  // can drop the promise with void.
  async function save(next: string[] | null) {
    try {
      await setPushToTalkKeys(next)
    } catch (error) {
      toast({ id: 'user-settings-error', tone: 'error', title: settingsText('saveFailed'), sub: apiErrorText(error) })
    }
  }
  useKeyRecording(isRecording, (recorded) => {
    setIsRecording(false)
    // Escape arrives here as null and must not reach save, where null would delete the existing
    // binding.
    if (recorded) void save(recorded)
  })

  const shown = keys ? <Keycap keys={keys.map(keyLabel)} /> : t('settings.noKey')
  return (
    <div className="vs-key">
      <SettingRow
        label={t('settings.pttKey')}
        control={
          <div className="vs-actions">
            <span className="qv-t-sm qv-c-2" role="status">
              {isRecording ? t('settings.pressKey') : shown}
            </span>
            <Button size="sm" variant="secondary" icon="keyboard" onClick={() => setIsRecording(!isRecording)}>
              {t(isRecording ? 'settings.cancelKey' : keys ? 'settings.changeKey' : 'settings.setKey')}
            </Button>
            {keys && !isRecording && (
              <Button size="sm" variant="ghost" onClick={() => void save(null)}>
                {t('settings.clearKey')}
              </Button>
            )}
          </div>
        }
      />
      {!keys && !isRecording && <p className="vs-note is-warning qv-t-caption">{t('settings.pttNoKey')}</p>}
    </div>
  )
}

function consume(event: Event) {
  event.preventDefault()
  event.stopPropagation()
}

/** Records the next key or side button of the mouse, and passes null for Escape. No other listener gets them. */
function useKeyRecording(isRecording: boolean, onRecorded: (keys: string[] | null) => void): void {
  useKeyCapture(isRecording, (event) => {
    consume(event)
    const keys = event.key === 'Escape' ? null : pushToTalkKeysFromEvent(event)
    // A null result has two meanings, hence the second test: Escape ends the recording, while an
    // event that gives no binding yet, such as Shift pressed alone, leaves it running.
    if (keys || event.key === 'Escape') onRecorded(keys)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the first button ends the recording
  useEffect(() => {
    if (!isRecording) return
    const onMouseDown = (event: MouseEvent) => {
      const key = mouseButtonKey(event.button)
      // Buttons without a key name pass through untouched, and the recording goes on.
      if (!key) return
      consume(event)
      // Browsers go back a page when such a button is released.
      window.addEventListener('mouseup', consume, { capture: true, once: true })
      // This stops the recording, and the effect's clean-up then removes the mousedown listener.
      // The mouseup listener is not part of that clean-up, so it is still there for the release.
      onRecorded([key])
    }
    window.addEventListener('mousedown', onMouseDown, true)
    return () => window.removeEventListener('mousedown', onMouseDown, true)
  }, [isRecording])
}
