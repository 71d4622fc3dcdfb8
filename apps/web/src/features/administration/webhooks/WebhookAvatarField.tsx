import { Avatar, Button, Meter } from '@kelva/ui'
import { useRef } from 'react'
import { LIMITS } from '../../../core/domain/limits'
import { useCommunitySettingsI18n } from '../../../shell/settingsKit'
import type { ImageChange, ImageUpload } from '../../../shell/useImageUpload'
import './webhooks.css'

const AVATAR_TYPES = 'image/png,image/jpeg,image/webp,image/gif'
const MAX_MB = Math.round(LIMITS.avatarSize / 1024 / 1024)

interface WebhookAvatarFieldProps {
  /** Its beginnings stand in for a picture. */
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
  const { choose, send, percent, cancel, error } = upload
  const picture = change?.kind === 'set' ? change.preview : change ? null : current
  const isSending = percent !== null

  return (
    <div role="group" aria-label={t('webhooks.form.avatar')} className="adm-hook-avatar">
      <Avatar src={picture} name={name || '?'} size={56} decorative />
      <div className="adm-hook-avatar-text">
        <div className="qv-t-label">{t('webhooks.form.avatar')}</div>
        <p className="qv-t-caption qv-c-3">{t('webhooks.form.avatarHelp', { size: MAX_MB })}</p>
        <div className="adm-hook-buttons">
          {isSending && (
            <Meter
              kind="progress"
              size="sm"
              hideLabel
              max={100}
              value={percent}
              label={t('webhooks.form.avatarUploading')}
              valueText={t('emojis.upload.percent', { progress: percent })}
            />
          )}
          {/* One button for both, so that the keyboard stays where it is. */}
          <Button
            size="sm"
            variant={isSending ? 'ghost' : 'secondary'}
            icon={isSending ? undefined : 'upload'}
            onClick={isSending ? cancel : () => chooser.current?.click()}
          >
            {t(isSending ? 'upload.cancel' : `webhooks.form.${picture ? 'avatarChange' : 'avatarUpload'}`)}
          </Button>
          {!isSending && picture && (
            <Button size="sm" variant="ghost" onClick={() => onChange(current ? { kind: 'remove' } : null)}>
              {t('webhooks.form.avatarRemove')}
            </Button>
          )}
        </div>
        {error && (
          <p role="alert" className="qv-t-caption adm-hook-error">
            {error}
          </p>
        )}
      </div>
      <input
        ref={chooser}
        type="file"
        hidden
        accept={AVATAR_TYPES}
        onChange={({ target }) => {
          const file = target.files?.[0]
          if (file && choose(file)) void send(file)
          // The same file can be chosen again.
          target.value = ''
        }}
      />
    </div>
  )
}
