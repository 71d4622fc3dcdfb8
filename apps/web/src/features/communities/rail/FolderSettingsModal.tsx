/*
 * Shows the dialog for the name and colour of one rail folder, which is looked up in the gateway
 * store by its id. The outer component closes the dialog as soon as the folder is gone; the inner
 * one lays a draft over the stored values and edits that. Saving loads the rail tools on demand
 * and patches the folder with the draft's changes. The dialog closes only if the patch reports
 * success.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { RailLayoutFolder } from '@kelva/contract/railLayout'
import type { Snowflake } from '@kelva/contract/records'
import { ROLE_COLORS, roleColorVar } from '@kelva/tokens/roleColors'
import { Input, joinClassNames, Tooltip } from '@kelva/ui'
import { type CSSProperties, useEffect, useId, useMemo } from 'react'
import { folderDisplayName } from '../../../core/communities/folders'
import { railTools } from '../../../core/frame/shellModules'
import { useOneAtATime } from '../../../core/hooks/useOneAtATime'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useDraft } from '../../../shell/parts/draft'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { radioItemProps } from '../../../shell/parts/radioItems'
import './folderSettings.css'

/**
 * Null comes first and stands for the default colour, so a folder can be set back to having none.
 */
const COLORS: readonly (string | null)[] = [null, ...ROLE_COLORS]

interface FolderSettingsModalProps {
  folderId: Snowflake
  /**
   * Puts the focus into the name field when the dialog opens; without it no field asks for the
   * focus.
   */
  focus?: 'name'
  onClose: () => void
}

/** The settings of a folder in the rail: its name and colour. */
export function FolderSettingsModal({ folderId, ...props }: FolderSettingsModalProps) {
  const folder = useGatewayStore((state) => state.railFolders.find(({ id }) => id === folderId))
  const { onClose } = props
  const isGone = folder === undefined
  useEffect(() => {
    // An invisible dialog would still prevent others from opening automatically.
    if (isGone) onClose()
  }, [isGone, onClose])
  // Nothing is rendered without a folder; the effect above then tells the parent to close.
  return folder && <FolderForm folder={folder} {...props} />
}

function FolderForm({
  folder,
  focus,
  onClose,
}: Omit<FolderSettingsModalProps, 'folderId'> & { folder: RailLayoutFolder }) {
  const { t } = useI18nNamespace('community')
  const { name: storedName, color: storedColor } = folder
  // Depends on the two values and not on the folder object, so a new object with the same name and
  // colour leaves the draft's base untouched.
  const stored = useMemo(() => ({ name: storedName, color: storedColor }), [storedName, storedColor])
  // Changes from another device are kept.
  const { value = stored, changes, update } = useDraft(stored, folder.id)
  const { isBusy: isSaving, run } = useOneAtATime()
  // The name is blanked for this call, so the placeholder shows what the folder would be called
  // without a name of its own.
  const namesInside = useGatewayStore((state) => folderDisplayName(state, { ...folder, name: '' }))

  const save = () =>
    run(async () => {
      const tools = await railTools.load()
      // An untouched name gives false here, and spreading false adds no field, so the patch leaves
      // the name out. A typed name is trimmed at this point and not while typing: " Games " is
      // sent as "Games", and blanks alone as an empty name.
      const named = changes.name !== undefined && { name: changes.name.trim() }
      // The form is locked during the request; after a refusal it still has the typed values.
      if (await tools.patchFolder(folder.id, { ...changes, ...named })) onClose()
    })

  return (
    <FormDialog
      title={t('rail.folder.modal.title')}
      submitLabel={t('actions.save')}
      canSubmit
      isSending={isSaving}
      onSubmit={save}
      onClose={onClose}
    >
      <Input
        label={t('rail.folder.modal.name')}
        help={t('rail.folder.modal.nameHelp')}
        placeholder={namesInside}
        maxLength={LIMITS.folderNameLength}
        autoFocus={focus === 'name'}
        value={value.name}
        onChange={(event) => update({ name: event.target.value })}
      />
      <ColorSwatches label={t('rail.folder.modal.color')} value={value.color} onChange={(color) => update({ color })} />
    </FormDialog>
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
          // The null colour has no key of its own, so its text is looked up under "default". The
          // result serves as both tooltip and accessible name, since the swatch has no text.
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
