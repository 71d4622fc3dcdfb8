/*
 * Draws one of the two picture fields and turns a click on remove into an edit of the draft. The
 * picture on display is worked out on each render from the stored one and the pending change, so
 * there is no copy of it in state. A new picture travels through the `upload` object that the
 * parent owns, while `onChange` is called here just for removals. The choose button opens the file
 * input inside `ImageChooser` through a shared ref.
 */
import type { Snowflake } from '@kelva/contract/records'
import { CommunityIcon, Cover } from '@kelva/ui'
import type { ImageRef } from '@kelva/ui/views'
import { useRef } from 'react'
import { CROP_FRAMES } from '../../../core/communities/cropFrames'
import { ImageChooser } from '../../../shell/parts/ImageChooser'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import type { ImageChange, ImageUpload } from '../../../shell/parts/useImageUpload'
import { ImageUploadControls } from '../ImageUploadControls'

const ICON_SIZE = 88
const ICON_RADIUS = 26
const BANNER_SEED = 6

/**
 * Keys below `overview.` in the translations. `as const` keeps them as literal types, and the keys
 * of this table are also the values that `kind` may have.
 */
const TEXTS = {
  icon: { title: 'icon', help: 'iconHelp', upload: 'uploadIcon', crop: 'cropIcon' },
  banner: { title: 'banner', help: 'bannerHelp', upload: 'uploadBanner', crop: 'cropBanner' },
} as const

interface CommunityImageFieldProps {
  kind: keyof typeof TEXTS
  /** Without a picture, an icon shows the initials of the name. */
  community: { id: Snowflake; name: string }
  /** The stored picture, and the generated one that replaces a missing one. */
  current: { src?: string | null; art?: string | null }
  change: ImageChange | null
  onChange: (change: ImageChange | null) => void
  upload: ImageUpload
}

/** The picture that will be there after a save. */
function shownImage(current: CommunityImageFieldProps['current'], change: ImageChange | null): ImageRef {
  // With a stored picture and no change, `src` and `art` both pass through. A new picture drops
  // the art, and a removal drops `src` alone, so that the generated art shows again.
  const { src = null, art = null } = current
  if (change?.kind === 'set') return { src: change.preview, art: null }
  return { src: change ? null : src, art }
}

/** One of a community's two pictures, with buttons to change and remove it. */
export function CommunityImageField({ kind, community, current, change, onChange, upload }: CommunityImageFieldProps) {
  const { t } = useCommunitySettingsI18n()
  const chooser = useRef<HTMLInputElement>(null)
  const texts = TEXTS[kind]
  const title = t(`overview.${texts.title}`)
  const image = shownImage(current, change)

  // The upload's choice is dropped first, then the draft is changed. If a picture is stored, the
  // draft asks for its removal. If none is stored, the change goes back to null: choosing a first
  // icon and removing it again leaves nothing to save. Afterwards `image.src` is null, so the
  // remove button loses its handler.
  function remove() {
    upload.choose(null)
    onChange(current.src ? { kind: 'remove' } : null)
  }

  return (
    <div role="group" aria-label={title} className={`adm-image adm-image--${kind}`}>
      {kind === 'icon' ? (
        <CommunityIcon community={community} image={image} size={ICON_SIZE} radius={ICON_RADIUS} />
      ) : (
        <div className="adm-image-banner">
          <Cover image={image} seed={BANNER_SEED} />
        </div>
      )}
      <div className="adm-image-text">
        <div className="qv-t-label">{title}</div>
        <p className="qv-t-caption qv-c-3">{t(`overview.${texts.help}`)}</p>
        <ImageUploadControls
          upload={upload}
          chooseLabel={t(`overview.${texts.upload}`)}
          onChoose={() => chooser.current?.click()}
          progress={{ label: t('upload.progress', { label: title }) }}
          removeLabel={t('overview.remove')}
          onRemove={image.src ? remove : undefined}
        />
      </div>
      <ImageChooser
        inputRef={chooser}
        upload={upload}
        shape="rect"
        {...CROP_FRAMES[kind]}
        title={t(`overview.${texts.crop}`)}
      />
    </div>
  )
}
