import { LIMITS } from '@kelva/contract/limits'
import { Avatar } from '@kelva/ui'
import { useRef } from 'react'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import type { ImageChange, ImageUpload } from '../../../shell/parts/useImageUpload'
import { ImageUploadControls } from '../ImageUploadControls'
import './webhooks.css'

const AVATAR_TYPES = 'image/png,image/jpeg,image/webp,image/gif'
const MAX_MB = Math.round(LIMITS.avatarSize / 1024 / 1024)

interface WebhookAvatarFieldProps {
  /** Its initials replace a missing picture. */
  name: string
  /** The stored picture. */
  current: string | null
  change: ImageChange | null
  onChange: (change: ImageChange | null) => void
  upload: ImageUpload
}

export function WebhookAvatarField({ name, current, change, onChange, upload }: WebhookAvatarFieldProps) {
  const { t } = useCommunitySettingsI18n()
  const chooser = useRef<HTMLInputElement>(null)
  const picture = change?.kind === 'set' ? change.preview : change ? null : current

  return (
    <div role="group" aria-label={t('webhooks.form.avatar')} className="adm-hook-avatar">
      <Avatar src={picture} name={name || '?'} size={56} decorative />
      <div className="adm-hook-avatar-text">
        <div className="qv-t-label">{t('webhooks.form.avatar')}</div>
        <p className="qv-t-caption qv-c-3">{t('webhooks.form.avatarHelp', { size: MAX_MB })}</p>
        <ImageUploadControls
          upload={upload}
          chooseLabel={t(`webhooks.form.${picture ? 'avatarChange' : 'avatarUpload'}`)}
          onChoose={() => chooser.current?.click()}
          progress={{
            label: t('webhooks.form.avatarUploading'),
            valueText: t('emojis.upload.percent', { progress: upload.percent ?? 0 }),
          }}
          removeLabel={t('webhooks.form.avatarRemove')}
          onRemove={picture ? () => onChange(current ? { kind: 'remove' } : null) : undefined}
        />
      </div>
      <input
        ref={chooser}
        type="file"
        hidden
        accept={AVATAR_TYPES}
        onChange={({ target }) => {
          const file = target.files?.[0]
          if (file && upload.choose(file)) void upload.send(file)
          // The same file can be chosen again.
          target.value = ''
        }}
      />
    </div>
  )
}
