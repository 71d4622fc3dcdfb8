/*
 * Edits the old price, the badges and, for packs, the amount text of a storefront entry. Nothing
 * is kept here: each control calls onChange with a copy of the whole value in which one field is
 * replaced, so the caller can store the result as it is. LabelledCheckbox is exported for use
 * outside this form as well.
 */
import { MARKET_BADGES } from '@kelva/contract/market'
import { Checkbox, Input } from '@kelva/ui'
import { useId } from 'react'
import { OptionalNumberField, useStaffI18n } from '../kit'
import type { StorefrontExtras } from './values'
import './storefront.css'
import '../kit/staffGrids.css'

export const ZEL_PRICE_MAX = 1_000_000
const AMOUNT_MAX = 24

interface StorefrontExtrasFieldsProps {
  value: StorefrontExtras
  onChange: (value: StorefrontExtras) => void
  /** For packs, which show their content in large letters. */
  amount?: boolean
}

/**
 * Badges are rebuilt by filtering MARKET_BADGES, so they keep its order whatever the order of the
 * clicks. If it held a, b, c and the value had c, ticking a would give a, c.
 */
export function StorefrontExtrasFields({ value, onChange, amount = false }: StorefrontExtrasFieldsProps) {
  const { t } = useStaffI18n()
  // Names the group of checkboxes by its visible heading; useId keeps the link unique if the form
  // appears more than once.
  const badgesId = useId()
  // A missing amountLabel is null and shown as an empty field, and a text of spaces alone becomes
  // null again. Other text keeps its spaces, because trimming at every keystroke would swallow the
  // space before the next word.
  const { badges, oldPriceZel, amountLabel } = value
  return (
    <>
      <div className="staff-pair">
        {amount && (
          <Input
            label={t('market.storefront.amount')}
            help={t('market.storefront.amountHelp')}
            value={amountLabel ?? ''}
            maxLength={AMOUNT_MAX}
            onChange={({ target }) => onChange({ ...value, amountLabel: target.value.trim() ? target.value : null })}
          />
        )}
        <OptionalNumberField
          label={t('market.storefront.oldPriceZel')}
          help={t('market.storefront.oldPriceHelp')}
          value={oldPriceZel}
          min={1}
          max={ZEL_PRICE_MAX}
          onValueChange={(price) => onChange({ ...value, oldPriceZel: price })}
        />
      </div>
      <div role="group" aria-labelledby={badgesId} className="sf-checks">
        <span id={badgesId} className="qv-t-label">
          {t('market.storefront.badges')}
        </span>
        {MARKET_BADGES.map((badge) => (
          <LabelledCheckbox
            key={badge}
            label={t(`market.storefront.badge.${badge}`)}
            checked={badges.includes(badge)}
            onChange={(isOn) =>
              onChange({
                ...value,
                badges: MARKET_BADGES.filter((one) => (one === badge ? isOn : badges.includes(one))),
              })
            }
          />
        ))}
      </div>
    </>
  )
}

interface LabelledCheckboxProps {
  /**
   * Used twice: as the label of the checkbox itself and as the visible text beside it.
   */
  label: string
  checked: boolean
  disabled?: boolean
  onChange: (isChecked: boolean) => void
}

/** A checkbox whose text can be clicked too. */
export function LabelledCheckbox({ label, checked, disabled, onChange }: LabelledCheckboxProps) {
  // Ties the text to its own checkbox, so that a click on it reaches the right one among several.
  const id = useId()
  return (
    <span className="sf-check">
      <Checkbox id={id} label={label} checked={checked} disabled={disabled} onCheckedChange={onChange} />
      <label htmlFor={id} className="qv-t-sm">
        {label}
      </label>
    </span>
  )
}
