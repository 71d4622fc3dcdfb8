import { Input, SelectField } from '@kelva/ui'
import { useState } from 'react'
import { MARKET_SLIDE_KINDS, type MarketSlideKind } from '../../../../core/domain/market'
import type { StaffMarketItem, StorefrontSlide } from '../../../../core/domain/staff/market'
import { SwitchRow } from '../../../../shell/settingsKit'
import { ReasonConfirmDialog, useStaffI18n, useStaffWrite } from '../../kit'
import { BilingualField } from '../../storefront/BilingualField'
import { StorefrontImageField } from '../../storefront/StorefrontImageField'
import { useUploads } from '../../storefront/useUploads'
import {
  attachmentMember,
  type ImageFieldValue,
  isoToLocalInput,
  isWritten,
  localInputToIso,
} from '../../storefront/values'
import { saveSlide, staffMarketKeys, useStaffMarketGames, useStaffMarketItems } from '../api'
import { PositionField } from '../ItemFields'
import { useNameIn } from '../useNameIn'

const NO_TEXT = { tr: '', en: '' }

/** What a slide holds, or a new one begins with. */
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
type SlideForm = ReturnType<typeof startOf>

interface SlideEditorProps {
  slide: StorefrontSlide | null
  onClose: () => void
}

export function SlideEditor({ slide, onClose }: SlideEditorProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const { isUploading, onBusy } = useUploads()
  const [form, setForm] = useState(() => startOf(slide))
  const [image, setImage] = useState<ImageFieldValue>(null)
  const change = (edits: Partial<SlideForm>) => setForm((current) => ({ ...current, ...edits }))

  const { startsAt, endsAt, targetType } = form
  const endsFirst = startsAt !== null && endsAt !== null && Date.parse(startsAt) >= Date.parse(endsAt)
  const hasTarget = targetType === 'QUEST' || form.targetId !== null
  return (
    <ReasonConfirmDialog
      title={t(slide ? 'market.slides.editTitle' : 'market.slides.new')}
      description={t('market.slides.dialogLead')}
      confirmLabel={t('actions.save')}
      canConfirm={isWritten(form.title) && isWritten(form.cta) && hasTarget && !endsFirst && !isUploading}
      onConfirm={(reason) =>
        write(() => saveSlide(slide?.id, { ...form, ...attachmentMember('imageAttachmentId', image), reason }), {
          done: null,
          refresh: [staffMarketKeys.slides],
        })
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
      <div className="sf-pair">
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
        <TargetField form={form} change={change} />
        <Input
          type="datetime-local"
          label={t('market.slides.from')}
          value={isoToLocalInput(startsAt)}
          onChange={({ target }) => change({ startsAt: localInputToIso(target.value) })}
        />
        <Input
          type="datetime-local"
          label={t('market.slides.until')}
          error={endsFirst ? t('market.slides.order') : undefined}
          value={isoToLocalInput(endsAt)}
          onChange={({ target }) => change({ endsAt: localInputToIso(target.value) })}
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

/** Where the slide's button leads. */
function TargetField({ form, change }: { form: SlideForm; change: (edits: Partial<SlideForm>) => void }) {
  const { t } = useStaffI18n()
  const nameIn = useNameIn()
  const games = useStaffMarketGames()
  const items = useStaffMarketItems()
  const { targetType, targetId } = form
  if (targetType === 'QUEST') return <p className="qv-t-caption qv-c-3">{t('market.slides.questHelp')}</p>

  const kindOf = ({ kind, cosmeticType }: StaffMarketItem) =>
    kind === 'EPIN' ? t('market.slides.package') : t(`market.cosmeticTypes.${cosmeticType}`)
  const options =
    targetType === 'GAME'
      ? games.data?.games.map(({ id, name }) => [id, nameIn(name)])
      : items.data?.items.map((item) => [item.id, `${nameIn(item.name)} · ${kindOf(item)}`])
  return (
    <SelectField
      label={t('market.slides.pick')}
      value={targetId ?? ''}
      onChange={({ currentTarget }) => change({ targetId: currentTarget.value || null })}
    >
      <option value="">{t('market.slides.choose')}</option>
      {options?.map(([id, name]) => (
        <option key={id} value={id}>
          {name}
        </option>
      ))}
    </SelectField>
  )
}
