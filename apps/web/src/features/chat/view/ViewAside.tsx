import type { Snowflake } from '@kelva/contract/records'
import type { Breakpoint } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { Aside } from '../../../core/frame/layoutState'
import { MemberAside } from '../../../core/frame/shellModules'
import { ShellAside } from '../../../shell/ShellAside'

interface ViewAsideProps {
  /** The community whose members are listed; absent where there is no member list. */
  communityId: Snowflake | undefined
  members: Pick<Aside, 'open' | 'setOpen'>
  /** The panel of the host, which is always open. */
  children?: ReactNode
  label: string
  onClose?: () => void
  minInline?: Breakpoint
  ownHeader?: boolean
  isInAddress?: boolean
}

/** The panel beside a conversation: the host's own, or the members of the community. */
export function ViewAside({
  communityId,
  members,
  children,
  label,
  onClose,
  minInline,
  ownHeader,
  isInAddress,
}: ViewAsideProps) {
  const { t } = useTranslation('shell')
  if (children) {
    return (
      <ShellAside
        open
        onOpenChange={(open) => !open && onClose?.()}
        label={label}
        minInline={minInline}
        ownHeader={ownHeader}
        isInAddress={isInAddress}
      >
        {children}
      </ShellAside>
    )
  }
  if (!communityId) return null
  return (
    <ShellAside open={members.open} onOpenChange={members.setOpen} label={t('members.title')}>
      <MemberAside communityId={communityId} placeholder={<aside className="qv-panel qv-aside" aria-busy="true" />} />
    </ShellAside>
  )
}
