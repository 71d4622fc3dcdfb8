/*
 * Edits one storefront slide, or creates one when it gets null. The form state holds the texts,
 * target, schedule, position and switch, while a newly picked image is kept beside it until
 * saving. The choices for the target come from a hook that follows the selected kind. Saving is
 * blocked until the texts, the target and the dates fit together and no upload is running; then
 * the form, the image and the reason are merged into one request.
 */
import { MARKET_SLIDE_KINDS, type MarketSlideKind } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'
import type { StaffMarketItem, StorefrontSlide } from '@kelva/contract/staff/market'
import { SelectField } from '@kelva/ui'
import { useState } from 'react'
import { SwitchRow } from '../../../../shell/settingsKit'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../../kit'
import { BilingualField } from '../../storefront/BilingualField'
import { DateTimeField } from '../../storefront/DateTimeField'
import { StorefrontImageField } from '../../storefront/StorefrontImageField'
import { useEditorForm } from '../../storefront/useEditorForm'
import { useUploads } from '../../storefront/useUploads'
import { attachmentMember, type ImageFieldValue, isWritten, NO_TEXT } from '../../storefront/values'
import { saveSlide, staffMarketKeys, useStaffMarketGames, useStaffMarketItems } from '../api'
import { PositionField } from '../ItemFields'
import { useNameIn } from '../useNameIn'
import '../../kit/staffGrids.css'

/** The values of a slide, or those of a new one. */
const startOf = (slide: StorefrontSlide | null) => ({
  title: slide?.title ?? NO_TEXT,
  subtitle: slide?.subtitle ?? NO_TEXT,
  cta: slide?.cta ?? NO_TEXT,
  targetType: slide?.targetType ?? ('GAME' as MarketSlideKind),
  targetId: slide?.targetId ?? null,
  startsAt: slide?.startsAt ?? null,
  endsAt: slide?.endsAt ?? null,
  position: slide?.position ?? 10,
  enabled: slide?.enabled ?? false,
})

interface SlideEditorProps {
  /**
   * Null opens the dialog for a new slide, with the starting values from startOf: target kind
   * GAME, position 10 and switched off.
   */
  slide: StorefrontSlide | null
  onClose: () => void
}

export function SlideEditor({ slide, onClose }: SlideEditorProps) {
  const { t } = useStaffI18n()
  const nameIn = useNameIn()
  const write = useStaffWrite()
  const { isUploading, onBusy } = useUploads()
  const { form, change, formOver } = useEditorForm(slide, startOf)
  // Starts as null even if the slide already has an image. The existing picture is shown through
  // its own URL, so this state stands for a change made in this dialog.
  const [image, setImage] = useState<ImageFieldValue>(null)

  const { startsAt, endsAt, targetType, targetId } = form
  const targets = useSlideTargets(targetType)
  // Both dates must be set for this to be true, so a slide may be open at either end. Equal dates
  // count as wrong too: from 10:00 until 10:00 would leave no time to show it, which blocks saving
  // and puts an error on the second date.
  const endsFirst = startsAt !== null && endsAt !== null && Date.parse(startsAt) >= Date.parse(endsAt)
  // Also false while the games or items are still loading, because the list is empty until then.
  // An enabled slide with a game or item target can therefore be saved only once its target
  // appears in the list.
  const isListed = targets.some(({ id }) => id === targetId)
  // A slide whose target is gone can still be hidden.
  const isLeftHidden = !form.enabled && targetId !== null && targetId === slide?.targetId
  // Quest slides need no target id. Otherwise the id must be in the list, or be the unchanged id
  // of a slide that is switched off. Say the slide points to item 5, which is no longer listed:
  // with the switch off it can be saved, and turning the switch on blocks saving until another
  // target is picked.
  const hasTarget = targetType === 'QUEST' || isListed || isLeftHidden
  // saveSlide receives a function instead of finished values, so the request is built from
  // whatever slide it passes in as the newest. The image member and the reason are spread after
  // the form and would win over members of the same name. Changing the target kind also clears the
  // target id, since the id of a game means nothing among items. An id missing from the list gets
  // its own option, without which the select could not show the current value.
  return (
    <ReasonConfirmDialog
      title={t(slide ? 'market.slides.editTitle' : 'market.slides.new')}
      description={t('market.slides.dialogLead')}
      confirmLabel={t('actions.save')}
      canConfirm={isWritten(form.title) && isWritten(form.cta) && hasTarget && !endsFirst && !isUploading}
      onConfirm={(reason) =>
        write(
          () =>
            saveSlide(slide, (newest) => ({
              ...formOver(newest),
              ...attachmentMember('imageAttachmentId', image),
              reason,
            })),
          { done: null, refresh: [staffMarketKeys.slides] },
        )
      }
      onClose={onClose}
    >
      <StorefrontImageField
        label={t('market.slides.image')}
        help={t('market.slides.imageHelp')}
        purpose="banner"
        current={slide?.image?.url}
        value={image}
        onChange={setImage}
        onBusy={onBusy}
      />
      <BilingualField
        label={t('market.slides.titleField')}
        value={form.title}
        max={60}
        onChange={(title) => change({ title })}
      />
      <BilingualField
        label={t('market.slides.subtitle')}
        value={form.subtitle}
        max={140}
        onChange={(subtitle) => change({ subtitle })}
      />
      <BilingualField label={t('market.slides.cta')} value={form.cta} max={24} onChange={(cta) => change({ cta })} />
      <div className="staff-pair">
        <SelectField
          label={t('market.slides.target')}
          value={targetType}
          onChange={({ currentTarget }) =>
            change({ targetType: currentTarget.value as MarketSlideKind, targetId: null })
          }
        >
          {MARKET_SLIDE_KINDS.map((kind) => (
            <option key={kind} value={kind}>
              {t(`market.slides.targets.${kind}`)}
            </option>
          ))}
        </SelectField>
        {targetType === 'QUEST' ? (
          <p className="qv-t-caption qv-c-3">{t('market.slides.questHelp')}</p>
        ) : (
          <SelectField
            label={t('market.slides.pick')}
            value={targetId ?? ''}
            onChange={({ currentTarget }) => change({ targetId: currentTarget.value || null })}
          >
            <option value="">{t('market.slides.choose')}</option>
            {targetId && !isListed && (
              <option value={targetId}>{nameIn(slide?.targetName) || t('market.slides.gone')}</option>
            )}
            {targets.map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
          </SelectField>
        )}
        <DateTimeField
          label={t('market.slides.from')}
          value={startsAt}
          onValueChange={(instant) => change({ startsAt: instant })}
        />
        <DateTimeField
          label={t('market.slides.until')}
          error={endsFirst ? t('market.slides.order') : undefined}
          value={endsAt}
          onValueChange={(instant) => change({ endsAt: instant })}
        />
        <PositionField value={form.position} onChange={(position) => change({ position })} />
      </div>
      <SwitchRow
        label={t('market.slides.enabled')}
        description={t('market.slides.enabledHelp')}
        checked={form.enabled}
        onChange={(enabled) => change({ enabled })}
      />
    </ReasonConfirmDialog>
  )
}

/** The possible targets of a slide's button. */
function useSlideTargets(kind: MarketSlideKind): { id: Snowflake; name: string }[] {
  // Both lists are read whatever the kind is, because hooks must run in the same order on every
  // render. The returns that depend on the kind have to stay below them.
  const { t } = useStaffI18n()
  const nameIn = useNameIn()
  // Stays an empty list until data has arrived, so callers never have to handle undefined.
  const games = useStaffMarketGames().data?.games ?? []
  const items = useStaffMarketItems().data?.items ?? []
  if (kind === 'GAME') return games.map(({ id, name }) => ({ id, name: nameIn(name) }))
  // Has to come before the last return, which would otherwise offer the market items as targets of
  // a quest slide.
  if (kind === 'QUEST') return []
  // The type is added after the name, so that a package and a cosmetic with the same name can be
  // told apart in the select.
  const kindOf = (item: StaffMarketItem) =>
    item.kind === 'EPIN' ? t('market.slides.package') : t(`market.cosmeticTypes.${item.cosmeticType}`)
  return items.map((item) => ({ id: item.id, name: `${nameIn(item.name)} · ${kindOf(item)}` }))
}
