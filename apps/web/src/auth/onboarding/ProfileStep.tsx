/*
 * Edits the bio, the pronouns and the accent colour next to a profile card that shows them as they
 * are typed. The fields start from the signed-in account and then live in local state, so the
 * preview needs no request. Continuing saves all three together and moves on only after that has
 * worked. Going back saves nothing.
 */
import { ACCENT_PALETTE, LIMITS } from '@kelva/contract/limits'
import { Input, ProfileCard, TextArea } from '@kelva/ui'
import { type CSSProperties, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useSessionStore } from '../../core/account/session'
import { useIsShown } from '../../core/hooks/useIsShown'
import { interestName } from '../../core/people/interests'
import { toPersonView } from '../../core/people/relationships'
import { apiErrorText } from '../../core/server/errorTexts'
import { useAction } from '../../shell/parts/useAction'
import { saveProfile } from './api'
import { OnboardingNav, StepFrame } from './StepFrame'
import type { StepProps } from './steps'

export function ProfileStep({ onNext, onBack }: StepProps) {
  const { t } = useTranslation(['onboarding', 'social'])
  const me = useSessionStore((state) => state.me)
  // The account gives only the first value. A later change of it in the session store does not
  // overwrite what has been typed.
  const [bio, setBio] = useState(me?.bio ?? '')
  const [pronouns, setPronouns] = useState(me?.pronouns ?? '')
  // Null means that no colour has been chosen. No swatch is then checked, and the preview sets no
  // accent of its own.
  const [accentColor, setAccentColor] = useState(me?.accentColor ?? null)
  const { isBusy, run } = useAction(apiErrorText)
  const isShown = useIsShown()

  // Sends all three fields even if they are unchanged, so an emptied bio is saved as an empty
  // string.
  const save = () =>
    run(() => saveProfile({ bio, pronouns, accentColor }), {
      done() {
        // The answer can arrive after the person has gone back. Without this check it would carry
        // them forward from a step they had left.
        if (isShown()) onNext()
      },
    })

  return (
    <StepFrame width="wide" title={t('profile.title')} body={t('profile.body')}>
      <div className="onb-profile">
        <div className="onb-fields">
          <TextArea
            label={t('profile.bio')}
            placeholder={t('profile.bioPlaceholder')}
            maxLength={LIMITS.bioLength}
            counter
            rows={3}
            value={bio}
            onChange={(event) => setBio(event.target.value)}
          />
          <Input
            label={t('profile.pronouns')}
            placeholder={t('profile.pronounsPlaceholder')}
            maxLength={LIMITS.pronounsLength}
            value={pronouns}
            onChange={(event) => setPronouns(event.target.value)}
          />
          <AccentPicker label={t('profile.accent')} value={accentColor} onChange={setAccentColor} />
          <p className="onb-note">{t('profile.avatarHelp')}</p>
        </div>
        <div
          className="onb-preview"
          style={accentColor ? ({ '--profile-accent': accentColor } as CSSProperties) : undefined}
        >
          <ProfileCard
            dialog={false}
            person={{ ...toPersonView(me, null), status: 'online' }}
            banner={{ src: null, art: me?.bannerArt ?? 'aurora' }}
            pronouns={pronouns}
            bio={bio}
            tags={me?.tags?.map((tag) => interestName(tag, t))}
          />
        </div>
      </div>
      <OnboardingNav onBack={onBack} onNext={save} busy={isBusy} />
    </StepFrame>
  )
}

interface AccentPickerProps {
  label: string
  value: string | null
  /**
   * Gets the colour as the palette spells it. The picker never passes null, so a colour once
   * chosen can be changed here but not removed.
   */
  onChange: (color: string) => void
}

/**
 * A radio group with one swatch per palette colour; the shared name makes the browser treat them
 * as one choice. Colours are compared without regard to case, so a stored #AABBCC checks the
 * swatch #aabbcc. If the stored colour is not in the palette, no swatch is checked.
 */
function AccentPicker({ label, value, onChange }: AccentPickerProps) {
  return (
    <fieldset className="qv-field onb-accent">
      <legend className="qv-field-label">{label}</legend>
      <div className="onb-swatches">
        {ACCENT_PALETTE.map((color) => (
          <input
            key={color}
            type="radio"
            name="accent"
            aria-label={color}
            style={{ '--swatch': color } as CSSProperties}
            checked={color.toLowerCase() === value?.toLowerCase()}
            onChange={() => onChange(color)}
          />
        ))}
      </div>
    </fieldset>
  )
}
