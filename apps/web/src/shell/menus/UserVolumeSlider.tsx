import type { Snowflake } from '@kelva/contract/records'
import { Slider } from '@kelva/ui'
import { percentText } from '../../core/texts/i18n'
import { setUserVolume, userVolume, useVoicePrefs } from '../../core/voice/prefs'
import './menus.css'

const MAX_PERCENT = 200
const STEP = 5

/** The volume of somebody for this user, as a row of a menu. */
export function UserVolumeSlider({ userId, label }: { userId: Snowflake; label: string }) {
  const volume = userVolume(userId, useVoicePrefs())
  return (
    <div className="vr-menu-volume" data-testid="tile-volume">
      <Slider
        label={label}
        value={volume}
        max={MAX_PERCENT}
        step={STEP}
        width="100%"
        format={percentText}
        onValueChange={(value) => setUserVolume(userId, value)}
      />
      <span className="qv-t-caption qv-c-3" aria-hidden="true">
        {percentText(volume)}
      </span>
    </div>
  )
}
