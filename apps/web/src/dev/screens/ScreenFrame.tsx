import { MemberList, Rail } from '@kelva/ui'
import '@kelva/ui/components/Panel/Panel.css'
import type { ReactNode } from 'react'
import { TitleBar } from '../../shell/desktop/TitleBar'
import { SAMPLE_COMMUNITIES, withNews } from '../sample/communities'
import { SAMPLE_MEMBER_GROUPS } from '../sample/members'
import './screens.css'

/** Clips a sample screen to the size of a desktop window, so that it never widens the page. */
export const screenViewport = (screen: ReactNode) => <div className="screen-viewport">{screen}</div>

interface ScreenFrameProps {
  children: ReactNode
  /** Drawn over all panels. */
  overlay?: ReactNode
  /** Shows in the title bar that an update waits. */
  update?: boolean
}

/** The application's window: the title bar and under it the row of panels. */
export function ScreenFrame({ children, overlay, update }: ScreenFrameProps) {
  return (
    <div className="screen-frame qv-app qv-root">
      <TitleBar update={update} />
      <div className="qv-app-body">{children}</div>
      {overlay}
    </div>
  )
}

interface ScreenRailProps {
  /** The active community. */
  active?: string
  home?: 'home' | 'dm' | 'discover'
  /** The community in whose voice room the viewer is. */
  voiceIn?: string
  /** The community whose hover card is open. */
  previewOn?: string
}

export function ScreenRail({ active, home, voiceIn, previewOn }: ScreenRailProps) {
  return (
    <Rail
      communities={SAMPLE_COMMUNITIES.map((community) => ({
        ...withNews(community),
        inVoice: community.id === voiceIn,
      }))}
      activeCommunityId={active}
      home={home}
      previewOn={previewOn}
      messagesMentions={3}
    />
  )
}

export function ScreenMembers() {
  return (
    <aside className="qv-panel qv-aside screen-members" aria-label="Üyeler">
      <MemberList groups={SAMPLE_MEMBER_GROUPS} />
    </aside>
  )
}
