/*
 * Edits a game's texts, address name, images and switches, or creates a game when none is given.
 * The texts and switches live in the form of useEditorForm, which starts from startOf, while newly
 * chosen images are kept in a state of their own. On confirmation useStaffWrite runs saveGame,
 * whose callback builds the request from the form, the three image members and the typed reason.
 * The save refreshes the list of games. Confirming needs a valid slug, a written name and no
 * running upload.
 */
import type { StaffEpinGame } from '@kelva/contract/staff/market'
import { useState } from 'react'
import { SwitchRow } from '../../../../shell/settingsKit'
import { ReasonConfirmDialog, StaffCodeField, useStaffI18n, useStaffWrite } from '../../kit'
import { BilingualField } from '../../storefront/BilingualField'
import { StorefrontImageField } from '../../storefront/StorefrontImageField'
import { useEditorForm } from '../../storefront/useEditorForm'
import { useUploads } from '../../storefront/useUploads'
import { attachmentMember, type ImageFieldValue, isWritten, NO_TEXT } from '../../storefront/values'
import { saveGame, staffMarketKeys } from '../api'
import { PositionField } from '../ItemFields'
import '../../kit/staffGrids.css'

/**
 * Lowercase ASCII letters, digits and hyphens, 2 to 48 of them: "ab" passes, "a" and "My-game" do
 * not. The anchors make the whole text count; without them a single valid stretch would be enough.
 * An empty slug, which is what a new game starts with, keeps the dialog from being confirmed.
 */
const SLUG = /^[a-z0-9-]{2,48}$/
/**
 * Must equal the upper bound in SLUG. With a larger value the field would accept text that can't
 * be saved, and with a smaller one it would stop valid names short.
 */
const SLUG_MAX = 48

/** The values of a game, or those of a new one. */
const startOf = (game: StaffEpinGame | null) => ({
  slug: game?.slug ?? '',
  name: game?.name ?? NO_TEXT,
  tagline: game?.tagline ?? NO_TEXT,
  platformNote: game?.platformNote ?? NO_TEXT,
  description: game?.description ?? NO_TEXT,
  howTo: game?.howTo ?? NO_TEXT,
  featured: game?.featured ?? false,
  enabled: game?.enabled ?? true,
  position: game?.position ?? 100,
})

/**
 * Translation keys for the logo's field. The poster and the banner are given no such texts.
 */
const LOGO_TEXTS = {
  pick: 'market.games.pickLogo',
  remove: 'market.games.removeLogo',
  ready: 'market.games.logoReady',
  removed: 'market.games.logoRemoved',
  invalid: 'market.games.logoInvalid',
}
/**
 * The starting value for each image. The written type matters: inferred from the nulls alone, the
 * state would accept nothing but null, and no chosen image could be stored. Its keys are also the
 * names that `picture` accepts.
 */
const UNTOUCHED: Record<'logo' | 'poster' | 'banner', ImageFieldValue> = { logo: null, poster: null, banner: null }

/**
 * A null game means a new one: it changes the title and the starting values, and leaves the image
 * fields without a current picture.
 */
interface EpinGameDialogProps {
  game: StaffEpinGame | null
  onClose: () => void
}

/** The appearance of a game in the market. */
export function EpinGameDialog({ game, onClose }: EpinGameDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  // All three image fields report to the same onBusy, and isUploading holds back the confirm
  // button, so that a game isn't saved while an image is still on its way.
  const { isUploading, onBusy } = useUploads()
  const { form, change, formOver } = useEditorForm(game, startOf)
  const [images, setImages] = useState(UNTOUCHED)

  // Makes the props that tie one image field to its own key, so the three fields differ just in
  // the name passed here.
  const picture = (name: keyof typeof UNTOUCHED) => ({
    value: images[name],
    // The update starts from the current state and not from the images of this render. If a logo
    // and a poster finish uploading close together, the second would otherwise put back the old
    // value of the first.
    onChange: (value: ImageFieldValue) => setImages((current) => ({ ...current, [name]: value })),
    onBusy,
  })
  return (
    <ReasonConfirmDialog
      title={game ? t('market.games.editTitle', { name: game.name.tr }) : t('market.games.new')}
      description={t('market.games.dialogLead')}
      confirmLabel={t('actions.save')}
      canConfirm={SLUG.test(form.slug) && isWritten(form.name) && !isUploading}
      onConfirm={(reason) =>
        write(
          () =>
            saveGame(game, (newest) => ({
              ...formOver(newest),
              ...attachmentMember('logoAttachmentId', images.logo),
              ...attachmentMember('posterAttachmentId', images.poster),
              ...attachmentMember('bannerAttachmentId', images.banner),
              reason,
            })),
          { done: null, refresh: [staffMarketKeys.games] },
        )
      }
      onClose={onClose}
    >
      <BilingualField label={t('market.games.name')} value={form.name} max={48} onChange={(name) => change({ name })} />
      <div className="staff-pair">
        <StaffCodeField
          label={t('market.games.slug')}
          help={t('market.games.slugHelp')}
          value={form.slug}
          maxLength={SLUG_MAX}
          onValueChange={(slug) => change({ slug })}
        />
        <PositionField value={form.position} onChange={(position) => change({ position })} />
      </div>
      <StorefrontImageField
        label={t('market.games.logo')}
        help={t('market.games.logoHelp')}
        purpose="icon"
        current={game?.logoUrl}
        texts={LOGO_TEXTS}
        {...picture('logo')}
      />
      <StorefrontImageField
        label={t('market.storefront.poster')}
        help={t('market.storefront.posterHelp')}
        purpose="cover"
        current={game?.poster?.url}
        {...picture('poster')}
      />
      <StorefrontImageField
        label={t('market.storefront.banner')}
        help={t('market.storefront.bannerHelp')}
        purpose="banner"
        current={game?.banner?.url}
        {...picture('banner')}
      />
      <BilingualField
        label={t('market.storefront.tagline')}
        value={form.tagline}
        max={80}
        onChange={(tagline) => change({ tagline })}
      />
      <BilingualField
        label={t('market.storefront.platform')}
        help={t('market.storefront.platformHelp')}
        value={form.platformNote}
        max={80}
        onChange={(platformNote) => change({ platformNote })}
      />
      <BilingualField
        label={t('market.storefront.description')}
        value={form.description}
        max={400}
        rows={4}
        onChange={(description) => change({ description })}
      />
      <BilingualField
        label={t('market.storefront.howTo')}
        value={form.howTo}
        max={2000}
        rows={4}
        onChange={(howTo) => change({ howTo })}
      />
      <div>
        <SwitchRow
          label={t('market.storefront.featured')}
          description={t('market.storefront.featuredHelp')}
          checked={form.featured}
          onChange={(featured) => change({ featured })}
        />
        <SwitchRow
          label={t('market.games.enabled')}
          description={t('market.games.enabledHelp')}
          checked={form.enabled}
          onChange={(enabled) => change({ enabled })}
        />
      </div>
    </ReasonConfirmDialog>
  )
}
