/*
 * Collects name, description and icon for the wizard, which owns the values; only the display of
 * errors and the file being cropped are local. The text fields form a `DialogForm`, whose
 * submission marks the fields as touched and leaves the decision to go on to the parent. An icon
 * takes a longer path: the file picker, a check of the file, the crop dialog and then
 * `upload.take`.
 */
import { LIMITS } from '@kelva/contract/limits'
import { CommunityIcon, Icon, Input, TextArea } from '@kelva/ui'
import { useRef, useState } from 'react'
import { useSessionStore } from '../../../core/account/session'
import { CROP_FRAMES } from '../../../core/communities/cropFrames'
import { CropDialog } from '../../../core/frame/shellModules'
import { IMAGE_TYPES, uploadProblem } from '../../../core/server/upload'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { DialogForm } from '../../../shell/parts/DialogForm'
import type { useIconUpload } from './useIconUpload'
import { validateIdentity } from './wizardModel'

interface IdentityStepProps {
  name: string
  onNameChange: (name: string) => void
  description: string
  onDescriptionChange: (description: string) => void
  upload: ReturnType<typeof useIconUpload>
  /**
   * Covers refused files as well as failed uploads, and is held by the wizard because uploads can
   * fail after this step was left.
   */
  iconError: string | null
  onIconErrorChange: (error: string | null) => void
  /**
   * Called for invalid values too; the caller has to check them before going on.
   */
  onSubmit: () => void
}

/** Name, description and icon of the new community. */
export function IdentityStep({
  name,
  onNameChange,
  description,
  onDescriptionChange,
  onSubmit,
  ...icon
}: IdentityStepProps) {
  const { t } = useI18nNamespace('community')
  // Undefined without a loaded user, and the name field then has no placeholder.
  const ownName = useSessionStore((state) => state.me?.displayName)
  const [isTouched, setIsTouched] = useState(false)
  // No errors are shown until the name field has lost focus or the form was submitted, so an empty
  // form doesn't open with complaints. After that they follow each keystroke.
  const problems = isTouched ? validateIdentity(name, description) : {}

  function submit() {
    // Comes first so that a submission the parent doesn't act on still makes the reasons visible.
    setIsTouched(true)
    onSubmit()
  }

  // The column gets the trimmed name, so a name of spaces counts as empty there and shows the
  // upload prompt.
  return (
    <div className="cwiz-identity">
      <IconColumn name={name.trim()} {...icon} />
      <DialogForm className="cwiz-fields" isSending={false} onSubmit={submit}>
        <Input
          label={t('wizard.name')}
          placeholder={ownName && t('wizard.namePlaceholder', { name: ownName })}
          maxLength={LIMITS.communityNameMax}
          autoFocus
          value={name}
          error={problems.name && t(problems.name)}
          onChange={(event) => onNameChange(event.target.value)}
          onBlur={() => setIsTouched(true)}
        />
        <TextArea
          label={t('wizard.descriptionLabel')}
          placeholder={t('wizard.descriptionPlaceholder')}
          rows={3}
          counter
          maxLength={LIMITS.communityDescription}
          value={description}
          error={problems.description && t(problems.description)}
          onChange={(event) => onDescriptionChange(event.target.value)}
        />
        <p className="qv-t-caption qv-c-3 cwiz-note">{t('wizard.guidelines')}</p>
      </DialogForm>
    </div>
  )
}

type IconColumnProps = Pick<IdentityStepProps, 'name' | 'upload' | 'iconError' | 'onIconErrorChange'>

function IconColumn({ name, upload, iconError, onIconErrorChange }: IconColumnProps) {
  const { t } = useI18nNamespace('community')
  // The file input is hidden, and the visible icon button opens it through this reference.
  const picker = useRef<HTMLInputElement>(null)
  // The file waiting to be cropped; the dialog is open exactly while this is set.
  const [cropFile, setCropFile] = useState<File | null>(null)
  const { icon } = upload

  function choose(file: File | undefined) {
    // Nothing was chosen, so the current icon and error stay.
    if (!file) return
    const problem = uploadProblem(file, 'icon')
    // Also clears the error of an earlier attempt, since a file without a problem passes on the
    // empty result. A refused file leaves the present icon in place.
    onIconErrorChange(problem && t(`errors.${problem}`))
    if (!problem) setCropFile(file)
  }

  // The button shows the chosen image, else an icon made from the name, else the prompt. The
  // progress bar is tested against null and not for truth, so that it also appears at 0 percent.
  return (
    <div className="cwiz-icon-column">
      <button
        type="button"
        className="cwiz-icon"
        aria-label={t(icon ? 'wizard.changeIcon' : 'wizard.uploadIcon')}
        onClick={() => picker.current?.click()}
      >
        {icon ? (
          <img src={icon.preview} alt="" />
        ) : name ? (
          <CommunityIcon name={name} size={96} radius={28} />
        ) : (
          <span className="cwiz-icon-empty">
            <Icon name="upload" size={22} />
            <span>{t('wizard.uploadIcon')}</span>
          </span>
        )}
        {icon?.progress != null && (
          <span className="cwiz-icon-progress" aria-hidden="true">
            <i style={{ width: `${icon.progress}%` }} />
          </span>
        )}
      </button>
      <input
        ref={picker}
        type="file"
        hidden
        accept={IMAGE_TYPES.join()}
        onChange={(event) => {
          // The file must be taken out before the reset, because clearing the value empties the
          // input's list.
          const [file] = event.target.files ?? []
          // So that the same file can be chosen again.
          event.target.value = ''
          choose(file)
        }}
      />
      <p className="qv-t-caption qv-c-3 cwiz-note">{t('wizard.iconHelp')}</p>
      {icon && (
        <button type="button" className="qv-link cwiz-link" onClick={upload.remove}>
          {t('wizard.removeIcon')}
        </button>
      )}
      <DialogError text={iconError} />
      {cropFile && (
        <CropDialog
          key={`${cropFile.name} ${cropFile.lastModified}`}
          file={cropFile}
          title={t('wizard.cropIcon')}
          {...CROP_FRAMES.icon}
          onCancel={() => setCropFile(null)}
          onCropped={(file, crop) => {
            setCropFile(null)
            // The upload gets a file only here, after cropping, so cancelling the dialog keeps the
            // previous icon.
            upload.take(file, crop)
          }}
        />
      )}
    </div>
  )
}
