import type { Snowflake } from '@kelva/contract/records'
import type { ReactNode } from 'react'
import { STAFF_TITLE_ID } from '../kit'
import './directory.css'

interface RecordHeadProps {
  picture: ReactNode
  name: string
  /** The user name or short address, shown before the identifier. */
  handle: string
  id: Snowflake
  /** The badges. */
  children: ReactNode
}

/** The head of a record's page: whom or what it shows. */
export function RecordHead({ picture, name, handle, id, children }: RecordHeadProps) {
  return (
    <header className="staff-record-head">
      {picture}
      <div className="staff-record-names">
        <h1 id={STAFF_TITLE_ID} className="qv-t-h1">
          {name}
        </h1>
        <p className="qv-t-sm qv-c-3">
          {handle} · <code>{id}</code>
        </p>
        <div className="staff-record-badges">{children}</div>
      </div>
    </header>
  )
}
