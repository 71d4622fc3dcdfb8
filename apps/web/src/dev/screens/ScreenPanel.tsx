import { Button, joinClassNames, SectionTitle } from '@kelva/ui'
import '@kelva/ui/components/Panel/Panel.css'
import type { ComponentProps, CSSProperties, ReactNode } from 'react'
import './pages.css'

/** The panel of a page's contents. */
export const ScreenPanel = ({ className, ...rest }: ComponentProps<'section'>) => (
  <section {...rest} className={joinClassNames('qv-panel qv-panel--content qv-main', className)} />
)

interface ScreenSectionProps {
  title: string
  sub?: string
  /** The text of a button that leads to more of its kind. */
  more?: string
  action?: ReactNode
  children: ReactNode
}

/** A titled part of a page. */
export const ScreenSection = ({ title, sub, more, action, children }: ScreenSectionProps) => (
  <div className="screen-section">
    <SectionTitle
      title={title}
      sub={sub}
      action={
        more ? (
          <Button size="sm" variant="ghost" iconRight="chevron-right">
            {more}
          </Button>
        ) : (
          action
        )
      }
    />
    {children}
  </div>
)

/** Cards side by side. A screen has one size, and so have they. */
export const ScreenColumns = ({ count, children }: { count: number; children: ReactNode }) => (
  <div className="screen-columns" style={{ '--columns': count } as CSSProperties}>
    {children}
  </div>
)
