/*
 * Lays out an icon, the message from `children` and an optional time in a row. Other div
 * attributes pass through, while a given `className` is added to the row's own. The `pin` icon
 * gets an extra class for its own look.
 */
import type { ComponentPropsWithRef } from 'react'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import './SystemMessage.css'

export interface SystemMessageProps extends ComponentPropsWithRef<'div'> {
  icon?: IconName
  /**
   * Shown exactly as given; an empty or missing one draws nothing.
   */
  time?: string
}

/** One line that tells what happened in a conversation. */
export function SystemMessage({ icon = 'info', time, className, children, ...rest }: SystemMessageProps) {
  return (
    <div {...rest} className={joinClassNames('qv-sysmsg', className)}>
      <span className={joinClassNames('qv-sysmsg-ico', icon === 'pin' && 'qv-sysmsg-ico--pin')}>
        <Icon name={icon} size={16} />
      </span>
      <span className="qv-sysmsg-text">{children}</span>
      {time && <span className="qv-sysmsg-time">{time}</span>}
    </div>
  )
}
