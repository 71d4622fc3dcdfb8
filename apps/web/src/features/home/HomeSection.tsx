/*
 * Wraps a part of the page in a section that takes its accessible name from its heading, through
 * an id generated for each instance.
 */
import { SectionTitle } from '@kelva/ui'
import { type ReactNode, useId } from 'react'

interface HomeSectionProps {
  title: string
  sub?: ReactNode
  action?: ReactNode
  children: ReactNode
}

/** A part of the page with its heading. */
export function HomeSection({ title, sub, action, children }: HomeSectionProps) {
  const titleId = useId()
  return (
    <section className="home-section" aria-labelledby={titleId}>
      <SectionTitle id={titleId} title={title} sub={sub} action={action} />
      {children}
    </section>
  )
}
