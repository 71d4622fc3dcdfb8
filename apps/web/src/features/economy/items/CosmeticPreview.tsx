/*
 * Draws a small picture of a cosmetic item, or an icon badge where no picture can be drawn. The
 * type chooses the markup and the variant completes a class name, so the look itself comes from
 * the style sheets. Each result is one image to assistive technology, named by the label.
 */
import { isCosmeticVariant } from '@kelva/contract/cosmetics'
import type { MarketItem } from '@kelva/contract/market'
import { Icon, type IconName } from '@kelva/ui'
import { useMarketText } from '../useMarketText'
import '../../../core/people/cosmetics.css'
import './preview.css'

interface CosmeticPreviewProps {
  item: Pick<MarketItem, 'cosmeticType' | 'asset'>
  /** The accessible name. */
  label: string
}

/** Shows what wearing it looks like. */
export function CosmeticPreview({ item: { cosmeticType: type, asset }, label }: CosmeticPreviewProps) {
  const { t } = useMarketText()
  const { variant, icon } = asset
  // The variant goes into a class name below, so it has to be one known for this type. An item
  // without a type gets its icon too.
  if (!type || !isCosmeticVariant(type, variant)) return <ItemIconBadge icon={icon} label={label} />
  if (type === 'NAME_COLOR') {
    return (
      <span role="img" aria-label={label} className={`eco-name cos-name--${variant}`}>
        {t('nameSample')}
      </span>
    )
  }
  if (type === 'FRAME') {
    return (
      <span role="img" aria-label={label} className={`eco-frame cos-frame--${variant}`}>
        <Icon name="profile" size={22} />
      </span>
    )
  }
  // Every type other than the two above ends here.
  return (
    <span role="img" aria-label={label} className={`cos-effect cos-effect--${variant}`}>
      <span className="cos-swatch" />
    </span>
  )
}

export function ItemIconBadge({ icon, label }: { icon: string | null; label: string }) {
  // Only null becomes the gift; the cast does not check other names.
  return (
    <span role="img" aria-label={label} className="eco-icon-badge">
      <Icon name={(icon ?? 'gift') as IconName} size={20} />
    </span>
  )
}
