/*
 * Lists the credential fields of one provider with their state and a button for each. It changes
 * nothing itself: a click passes the field's name to `onEnter`, and the parent decides what opens.
 */
import type { IntegrationField } from '@kelva/contract/staff/integrations'
import { Button } from '@kelva/ui'
import { useId } from 'react'
import { formatStaffDateTime, MISSING, useStaffI18n } from '../kit'
import '../kit/staffLists.css'

interface CredentialListProps {
  fields: IntegrationField[]
  onEnter: (field: string) => void
}

/** Which credentials are set, since when and by whom. */
export function CredentialList({ fields, onEnter }: CredentialListProps) {
  const { t, lang } = useStaffI18n()
  const listId = useId()
  // A set field shows its date and the user name, or the missing sign when `setBy` is absent. The
  // value itself is not part of the text.
  const stateOf = ({ set, setAt, setBy }: IntegrationField) =>
    set
      ? t('integrations.set', {
          date: formatStaffDateTime(setAt, lang),
          name: setBy ? `@${setBy.username}` : MISSING,
        })
      : t('integrations.notSet')
  return (
    <ul className="staff-lines" aria-label={t('integrations.credentials')}>
      {fields.map((field) => {
        // The buttons share the same few words, so each is described by its field's label. The
        // prefix from `useId` keeps ids apart when two providers have a field of the same name.
        const labelId = `${listId}-${field.name}`
        return (
          <li key={field.name} className="staff-line">
            <span className="staff-item-main">
              <span id={labelId} className="qv-t-label">
                {t(`integrations.fields.${field.name}.label`)}
              </span>
              <span className="qv-t-caption qv-c-3">{stateOf(field)}</span>
            </span>
            <Button size="sm" variant="secondary" aria-describedby={labelId} onClick={() => onEnter(field.name)}>
              {t(`integrations.${field.set ? 'change' : 'enter'}`)}
            </Button>
          </li>
        )
      })}
    </ul>
  )
}
