import type { CommunityHome } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { SectionTitle } from '@kelva/ui'
import { type ReactNode, useId } from 'react'

export interface HomeSectionProps {
  home: CommunityHome
  communityId: Snowflake
  /** The page is being edited. */
  editing: boolean
  welcomeText: string
}

interface HomeSectionFrameProps {
  title: string
  sub?: ReactNode
  action?: ReactNode
  /** Shown when there is no content. */
  emptyText: string
  children?: ReactNode
}

/** A section of a home page with its heading. */
export function HomeSectionFrame({ title, sub, action, emptyText, children }: HomeSectionFrameProps) {
  const titleId = useId()
  return (
    <section className="chome-section" aria-labelledby={titleId}>
      <SectionTitle id={titleId} title={title} sub={sub} action={action} />
      {children || <div className="chome-empty">{emptyText}</div>}
    </section>
  )
}
