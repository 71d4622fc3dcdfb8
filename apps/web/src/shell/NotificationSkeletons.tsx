import { Skeleton } from '@kelva/ui'
import './notificationSkeletons.css'

const TITLE_WIDTHS = ['72%', '58%', '80%', '64%']

/** Notifications that are on their way, up to four. */
export const NotificationSkeletons = ({ count = TITLE_WIDTHS.length }: { count?: number }) =>
  TITLE_WIDTHS.slice(0, count).map((width) => (
    <div key={width} className="nc-wait" aria-hidden="true">
      <Skeleton circle w={36} h={36} />
      <span>
        <Skeleton w={width} h={12} />
        <Skeleton w="40%" h={10} />
      </span>
    </div>
  ))
