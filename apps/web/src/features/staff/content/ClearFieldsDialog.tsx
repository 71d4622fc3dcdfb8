/*
 * Lets a staff member tick fields, give a reason and send both to the path supplied by the caller.
 * The picked names are held here, while the reason comes from the confirm dialog at the moment of
 * confirming. Nothing can be confirmed until at least one field is ticked.
 */
import { useId, useState } from 'react'
import { SelectCheckbox } from '../../../shell/parts/SelectCheckbox'
import { ReasonConfirmDialog, useStaffI18n } from '../kit'
import { useContentRemoval } from './useContentRemoval'

export interface ClearFieldsDialogProps {
  title: string
  description: string
  /** The fields that can be cleared. */
  fields: readonly string[]
  /** The path of the request. */
  path: string
  onClose: () => void
}

/** Clears single fields of a profile or a community. */
export function ClearFieldsDialog({ title, description, fields, path, onClose }: ClearFieldsDialogProps) {
  const { t } = useStaffI18n()
  const remove = useContentRemoval()
  const labelId = useId()
  const [picked, setPicked] = useState<readonly string[]>([])
  // Works on the current state, so quick clicks build on each other: with a and b picked, toggling
  // a leaves b, and toggling a again gives b, a.
  const toggle = (field: string) =>
    setPicked((current) => (current.includes(field) ? current.filter((one) => one !== field) : [...current, field]))
  // The checkbox ids are made from the field names, so the names must be unique within the list.
  return (
    <ReasonConfirmDialog
      title={title}
      description={description}
      confirmLabel={t('content.clear')}
      destructive
      canConfirm={picked.length > 0}
      onConfirm={(reason) => remove(path, { fields: picked, reason })}
      onClose={onClose}
    >
      <div role="group" aria-labelledby={labelId}>
        <div id={labelId} className="qv-field-label">
          {t('content.pickFields')}
        </div>
        <div className="staff-clear-fields">
          {fields.map((field) => (
            <span key={field}>
              <SelectCheckbox
                id={`content-field-${field}`}
                label={t(`content.fields.${field}`)}
                checked={picked.includes(field)}
                onChange={() => toggle(field)}
              />
              <label htmlFor={`content-field-${field}`}>{t(`content.fields.${field}`)}</label>
            </span>
          ))}
        </div>
      </div>
    </ReasonConfirmDialog>
  )
}
