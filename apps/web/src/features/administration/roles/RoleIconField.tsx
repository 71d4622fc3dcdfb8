import { Button, RoleIcon } from '@kelva/ui'
import { useRef } from 'react'
import { ImageChooser } from '../../../shell/parts/ImageChooser'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import type { RoleIconChange } from './useRoleIcon'

const SHOWN_SIZE = 32
/** Pixels. */
const STORED_SIZE = 128

interface RoleIconFieldProps {
  iconUrl: string | null
  change: RoleIconChange
  disabled: boolean
}

export function RoleIconField({ iconUrl, change, disabled }: RoleIconFieldProps) {
  const { t } = useCommunitySettingsI18n()
  const chooser = useRef<HTMLInputElement>(null)
  const { remove, isBusy, error } = change
  return (
    <div role="group" aria-label={t('roles.icon')} className="role-field">
      <div className="qv-t-label">{t('roles.icon')}</div>
      <p className="qv-t-caption qv-c-3">{t('roles.iconHelp')}</p>
      <div className="role-icon-row">
        {iconUrl && <RoleIcon icon={{ src: iconUrl, label: t('roles.iconCurrent') }} size={SHOWN_SIZE} />}
        <Button
          size="sm"
          variant="secondary"
          icon="upload"
          loading={isBusy}
          disabled={disabled}
          onClick={() => chooser.current?.click()}
        >
          {t(iconUrl ? 'roles.iconChange' : 'roles.iconUpload')}
        </Button>
        {iconUrl && (
          <Button
            size="sm"
            variant="ghost"
            disabled={disabled}
            // Keeps the focus meanwhile, which a disabled button would lose.
            aria-disabled={isBusy}
            onClick={isBusy ? undefined : remove}
          >
            {t('roles.iconRemove')}
          </Button>
        )}
      </div>
      {error && (
        <p role="alert" className="qv-t-caption role-icon-error">
          {error}
        </p>
      )}
      <ImageChooser
        inputRef={chooser}
        upload={change}
        shape="rect"
        aspect={1}
        maxOutput={STORED_SIZE}
        title={t('roles.iconCrop')}
      />
    </div>
  )
}
