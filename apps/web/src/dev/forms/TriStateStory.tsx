/*
 * Shows a three-way permission switch for each sample row and a locked one below. One record holds
 * the values of all rows by id.
 */
import { TriState, type TriStateValue } from '@kelva/ui'
import { useState } from 'react'
import { SAMPLE_PERMISSION_ROWS } from '../sample/forms'
import './permission.css'

export function TriStateStory() {
  // Partial, because rows without an entry read as "inherit". A change copies the record and
  // replaces one id, so the other rows keep their values.
  const [values, setValues] = useState<Partial<Record<string, TriStateValue>>>({ view: 'allow', send: 'deny' })
  return (
    <div className="qv-stage col" style={{ maxWidth: 520 }}>
      {SAMPLE_PERMISSION_ROWS.map(({ id, label, help }) => (
        <div key={id} className="permission-row">
          <div>
            <div className="qv-t-label">{label}</div>
            <div className="qv-t-caption qv-c-3">{help}</div>
          </div>
          <TriState
            label={label}
            value={values[id] ?? 'inherit'}
            onValueChange={(value) => setValues((all) => ({ ...all, [id]: value }))}
          />
        </div>
      ))}
      <div className="permission-row">
        <div className="qv-t-label qv-c-3">Yönetici (kilitli)</div>
        <TriState label="Yönetici" value="inherit" disabled />
      </div>
    </div>
  )
}
