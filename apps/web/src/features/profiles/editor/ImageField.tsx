/*
 * Shows the avatar or the banner with buttons to upload, change or remove it, or with progress and
 * a cancel button while an upload runs. `KINDS` supplies what differs between the two, and the
 * form holds the picture and its upload. The upload button clicks the file input behind the
 * `chooser` ref, which ImageChooser receives along with the upload and the frame's settings.
 */
import type { User } from '@kelva/contract/records'
import { Avatar, Button, Cover, claimFocus } from '@kelva/ui'
import { useRef } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { ImageChooser } from '../../../shell/parts/ImageChooser'
import type { ProfileForm } from './useProfileForm'

/**
 * Equal to `SEED` in SceneChoice.tsx, so the banner and the scenes offered there are drawn from
 * the same seed.
 */
const BANNER_SEED = 3

/**
 * `frame` is spread onto ImageChooser, so its keys must be props of that component. The `texts`
 * are keys below `image.` in the profile namespace.
 */
const KINDS = {
  avatar: {
    frame: { aspect: 1, shape: 'round', maxOutput: 512 },
    texts: { upload: 'uploadAvatar', change: 'changeAvatar', help: 'avatarHelp', crop: 'cropAvatar' },
  },
  banner: {
    frame: { aspect: 2.5, shape: 'rect', maxOutput: 1500 },
    texts: { upload: 'uploadBanner', change: 'changeBanner', help: 'bannerHelp', crop: 'cropBanner' },
  },
} as const

/** The button that opened the cropper is gone when the upload begins, so the new one gets the focus. */
function takeFocus(button: HTMLButtonElement | null): void {
  // React passes null when the button goes away. As the function is defined outside the component,
  // its identity is stable and React calls it on mounting only; an inline one would run again at
  // each progress update and pull the focus back.
  if (button) claimFocus(button)
}

/** One of the profile's two pictures, with the buttons to change it. */
export function ImageField({ kind, me, form }: { kind: keyof typeof KINDS; me: User; form: ProfileForm }) {
  const { t } = useI18nNamespace('profile')
  const chooser = useRef<HTMLInputElement>(null)
  const { frame, texts } = KINDS[kind]
  const image = form[kind]
  // For `avatar` this reads `form.avatarUpload`, so the kinds must match the form's field names.
  const upload = form[`${kind}Upload`]
  // A null `percent` means that no upload is running; 0 already counts as one, hence the
  // comparison with null below.
  const { percent, cancel, error } = upload
  return (
    <div className={`prof-image prof-image--${kind}`}>
      {kind === 'avatar' ? (
        <Avatar
          person={{ id: me.id, name: form.values.displayName.trim() || me.username }}
          image={image}
          size={80}
          decorative
        />
      ) : (
        <div className="prof-image-banner">
          <Cover image={image} seed={BANNER_SEED} />
        </div>
      )}
      <div className="prof-image-controls">
        <div className="prof-image-buttons">
          {percent === null ? (
            <>
              <Button size="sm" variant="secondary" icon="upload" onClick={() => chooser.current?.click()}>
                {t(`image.${image.src ? texts.change : texts.upload}`)}
              </Button>
              {image.src && (
                <Button size="sm" variant="ghost" onClick={() => form.removeImage(kind)}>
                  {t('image.remove')}
                </Button>
              )}
            </>
          ) : (
            <>
              <span role="status" className="qv-t-sm">
                {t('image.uploading', { percent })}
              </span>
              <Button key="cancel" ref={takeFocus} size="sm" variant="ghost" onClick={cancel}>
                {t('actions.cancel')}
              </Button>
            </>
          )}
        </div>
        <p className="qv-t-caption qv-c-3">{t(`image.${texts.help}`)}</p>
        {error && (
          <p role="alert" className="qv-t-caption prof-image-error">
            {error}
          </p>
        )}
      </div>
      <ImageChooser inputRef={chooser} upload={upload} {...frame} title={t(`image.${texts.crop}`)} />
    </div>
  )
}
