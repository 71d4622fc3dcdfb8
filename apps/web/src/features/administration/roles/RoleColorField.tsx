/*
 * Edits a single string that is either the name of a colour token or a colour typed by the user.
 * The swatches, the browser's colour picker and the text field all report through the same
 * onChange, and no state is kept here. Whether the value is a token decides which control shows
 * it: a token leaves the text field blank, and anything else appears there as it was typed.
 */
import { isRoleColor, ROLE_COLORS } from '@kelva/tokens/roleColors'
import { Input } from '@kelva/ui'
import type { ChangeEvent } from 'react'
import { ColorSwatches } from '../../../shell/parts/ColorSwatches'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { storedRoleColor } from './roleDraft'

/** Where the colour picker begins when there is no colour yet. */
const UNCHOSEN = '#8b7cf6'

/** A role colour as a colour picker can show it, which does not know the tokens. */
const shownColor = (token: string) =>
  storedRoleColor(getComputedStyle(document.documentElement).getPropertyValue(`--${token}`)) ?? UNCHOSEN

interface RoleColorFieldProps {
  /** A role colour, or what was typed as one. */
  value: string
  /**
   * Gets unfinished text as well, such as '#8b', so the caller must not take each value for a
   * valid colour.
   */
  onChange: (color: string) => void
  /**
   * Decided by the caller. It only puts the error on the text field and does not hold back
   * changes.
   */
  isInvalid: boolean
  disabled: boolean
}

export function RoleColorField({ value, onChange, isInvalid, disabled }: RoleColorFieldProps) {
  const { t } = useCommunitySettingsI18n()
  // Whatever is not a token counts as the user's own, even while it is half typed. Otherwise the
  // text field would go blank in the middle of typing.
  const isOwn = !isRoleColor(value)
  // Null when the text cannot be read as a colour. The round field is then transparent and the
  // picker stands at UNCHOSEN, while the text itself stays.
  const own = isOwn ? storedRoleColor(value) : null
  // Shared by the picker and the text field. The text goes on unchanged, because correcting it
  // here would alter what is being typed.
  const choose = ({ target }: ChangeEvent<HTMLInputElement>) => onChange(target.value)
  return (
    <div role="group" aria-label={t('roles.color')} className="role-field">
      <div className="qv-t-label">{t('roles.color')}</div>
      <p className="qv-t-caption qv-c-3">{t('roles.colorHelp')}</p>
      <div className="role-colors">
        <ColorSwatches
          label={t('roles.color')}
          colors={ROLE_COLORS}
          value={value}
          onChange={(color) => color && onChange(color)}
          nameOf={(color) => t(`roles.colors.${color}`)}
          disabled={disabled}
        />
        <label
          className="cs-color role-own-color"
          data-own={isOwn || undefined}
          title={t('roles.customColor')}
          style={{ background: own ?? 'transparent' }}
        >
          {!isOwn && <span aria-hidden="true">+</span>}
          <input
            type="color"
            aria-label={t('roles.customColor')}
            disabled={disabled}
            value={isOwn ? (own ?? UNCHOSEN) : shownColor(value)}
            onChange={choose}
          />
        </label>
      </div>
      <Input
        size="sm"
        label={t('roles.hex')}
        placeholder="#8B7CF6"
        maxLength={7}
        spellCheck={false}
        autoComplete="off"
        fieldClassName="role-hex"
        disabled={disabled}
        value={isOwn ? value : ''}
        onChange={choose}
        error={isInvalid && t('roles.errors.colorInvalid')}
      />
    </div>
  )
}
