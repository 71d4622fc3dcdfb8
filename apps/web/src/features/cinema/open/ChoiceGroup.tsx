/*
 * Gives the parts of a form a labelled section, and small explanatory text one common look.
 */
import { type ReactNode, useId } from 'react'

/** A group of fields with a heading. */
export function ChoiceGroup({ label, children }: { label: string; children: ReactNode }) {
  // A generated id ties the heading to its section, so several groups can share a page without
  // clashing.
  const id = useId()
  return (
    <section role="group" aria-labelledby={id} className="cin-open-group">
      <h3 id={id} className="qv-t-label">
        {label}
      </h3>
      {children}
    </section>
  )
}

export const Note = ({ children }: { children: ReactNode }) => <p className="qv-t-caption qv-c-3">{children}</p>
