import { LIMITS } from '@kelva/contract/limits'
import type { RailLayoutFolder } from '@kelva/contract/railLayout'
import type { Snowflake } from '@kelva/contract/records'
import { ROLE_COLORS, roleColorVar } from '@kelva/tokens/roleColors'
import { Button, Input, joinClassNames, Modal, Tooltip } from '@kelva/ui'
import { type CSSProperties, type FormEvent, useEffect, useId, useState } from 'react'
import { folderDisplayName } from '../../../core/communities/folders'
import { railTools } from '../../../core/frame/shellModules'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { radioItemProps } from '../../../shell/parts/radioItems'
import '../../../shell/parts/dialogForms.css'
import './folderSettings.css'

const COLORS: readonly (string | null)[] = [null, ...ROLE_COLORS]

interface FolderSettingsModalProps {
  folderId: Snowflake
  focus?: 'name'
  onClose: () => void
}

/** Name and colour of a folder of the rail. */
export function FolderSettingsModal({ folderId, ...props }: FolderSettingsModalProps) {
  const folder = useGatewayStore((state) => state.railFolders.find(({ id }) => id === folderId))
  const { onClose } = props
  const isGone = folder === undefined
  useEffect(() => {
    // An unseen dialog would still keep others from opening by themselves.
    if (isGone) onClose()
  }, [isGone, onClose])
  return folder && <FolderForm folder={folder} {...props} />
}

function FolderForm({
  folder,
  focus,
  onClose,
}: Omit<FolderSettingsModalProps, 'folderId'> & { folder: RailLayoutFolder }) {
  const { t } = useI18nNamespace('community')
  const formId = useId()
  const [name, setName] = useState(folder.name)
  const [color, setColor] = useState(folder.color)
  const [isSaving, setIsSaving] = useState(false)
  const namesInside = useGatewayStore((state) => folderDisplayName(state, { ...folder, name: '' }))

  async function save(event: FormEvent) {
    event.preventDefault()
    if (isSaving) return
    setIsSaving(true)
    const isSaved = await railTools
      .load()
      .then((tools) => tools.patchFolder(folder.id, { name: name.trim(), color }))
      .catch(() => false)
    setIsSaving(false)
    if (isSaved) onClose()
  }

  return (
    <Modal
      open
      size="sm"
      title={t('rail.folder.modal.title')}
      dismissable={!isSaving}
      onOpenChange={(open) => !open && onClose()}
      footer={
        <>
          <Button variant="ghost" disabled={isSaving} onClick={onClose}>
            {t('actions.cancel')}
          </Button>
          <Button type="submit" form={formId} loading={isSaving}>
            {t('actions.save')}
          </Button>
        </>
      }
    >
      <form id={formId} className="dialog-form" onSubmit={save}>
        <Input
          label={t('rail.folder.modal.name')}
          help={t('rail.folder.modal.nameHelp')}
          placeholder={namesInside}
          maxLength={LIMITS.folderNameLength}
          autoFocus={focus === 'name'}
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
        <ColorSwatches label={t('rail.folder.modal.color')} value={color} onChange={setColor} />
      </form>
    </Modal>
  )
}

interface ColorSwatchesProps {
  label: string
  /** A role colour, or null for the default. */
  value: string | null
  onChange: (color: string | null) => void
}

function ColorSwatches({ label, value, onChange }: ColorSwatchesProps) {
  const { t } = useI18nNamespace('community')
  const labelId = useId()
  return (
    <div className="folder-colors">
      <span id={labelId} className="qv-field-label">
        {label}
      </span>
      <div role="radiogroup" aria-labelledby={labelId}>
        {COLORS.map((color) => {
          const name = t(`rail.folder.colors.${color ?? 'default'}`)
          return (
            <Tooltip key={color} content={name}>
              <button
                {...radioItemProps(COLORS, color, value, onChange)}
                aria-label={name}
                className={joinClassNames('cs-swatch', color === value && 'is-on')}
                style={{ '--swatch': roleColorVar(color, 'var(--brand-lilac)') } as CSSProperties}
              />
            </Tooltip>
          )
        })}
      </div>
    </div>
  )
}
