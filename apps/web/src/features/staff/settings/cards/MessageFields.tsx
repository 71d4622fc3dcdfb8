/*
 * Draws one text area for each language and keeps no state, so the caller's draft holds the text.
 */
import type { BothLanguages } from '@kelva/contract/staff/settings'
import { TextArea } from '@kelva/ui'
import '../../kit/staffGrids.css'

const MESSAGE_MAX = 280

interface MessageFieldsProps {
  labels: BothLanguages
  value: BothLanguages
  disabled: boolean
  /**
   * Receives the complete pair, with the other language taken from `value`: changing `tr` in { tr:
   * 'a', en: 'b' } to 'c' gives { tr: 'c', en: 'b' }.
   */
  onChange: (value: BothLanguages) => void
}

/** A text for all users, in both languages. */
export function MessageFields({ labels, value, disabled, onChange }: MessageFieldsProps) {
  return (
    <div className="staff-pair">
      {(['tr', 'en'] as const).map((lang) => (
        <TextArea
          key={lang}
          label={labels[lang]}
          lang={lang}
          rows={2}
          counter
          maxLength={MESSAGE_MAX}
          value={value[lang]}
          disabled={disabled}
          onChange={(event) => onChange({ ...value, [lang]: event.target.value })}
        />
      ))}
    </div>
  )
}
