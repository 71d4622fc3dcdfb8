/*
 * Draws the toolbar and, under it, either the list or the calendar. Tab, view and selected event
 * come from the caller and go back through callbacks, while the type filter is local state. Both
 * views take the same props, so the toolbar does not need to know which one is mounted, and each
 * applies the tab and the types to its own events.
 */
import { EVENT_TYPES, type EventType } from '@kelva/contract/events'
import type { ScheduledEvent, Snowflake } from '@kelva/contract/records'
import { Chip, Segmented, Tabs } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EventCalendar } from './EventCalendar'
import { EventList } from './EventList'
import { EVENT_TABS, EVENT_VIEWS, type EventTab, type EventView } from './eventViews'
import './eventBrowser.css'

export interface EventBrowserProps {
  /** Absent for the events of all communities. */
  communityId?: Snowflake
  tab: EventTab
  view: EventView
  onTab: (tab: EventTab) => void
  onView: (view: EventView) => void
  selectedId?: Snowflake | null
  onSelect: (event: ScheduledEvent) => void
  /** Shown at the end of the toolbar. */
  extra?: ReactNode
}

/**
 * The contract both views share. It leaves out `view` and the toolbar callbacks, which the views
 * have no use for.
 */
export interface EventViewProps extends Pick<EventBrowserProps, 'communityId' | 'selectedId' | 'onSelect'> {
  tab: EventTab
  /** Only events of these types; all events while it is empty. */
  types: ReadonlySet<EventType>
}

/**
 * Literal types are kept by `as const`, so the values pass as icon names and not as plain strings.
 */
const VIEW_ICONS = { list: 'list', calendar: 'calendar' } as const

/** Events as a list or in a month, filtered by tab and type. The caller holds the chosen tab, view and event. */
export function EventBrowser({
  communityId,
  tab,
  view,
  onTab,
  onView,
  selectedId,
  onSelect,
  extra,
}: EventBrowserProps) {
  const { t } = useTranslation('events')
  // Held above the two views, so the filter survives a switch between list and calendar. An empty
  // set means no filter, not no events.
  const [types, setTypes] = useState<ReadonlySet<EventType>>(new Set())
  // `delete` returns false if the type was not in the set, and only then is it added. The copy is
  // needed: a changed but identical set would neither render again nor refresh the calendar's
  // memo.
  const toggle = (type: EventType) => {
    const next = new Set(types)
    if (!next.delete(type)) next.add(type)
    setTypes(next)
  }
  // Switching the view unmounts the other one, so the calendar opens at the current month again.
  const View = view === 'calendar' ? EventCalendar : EventList
  return (
    <div className="event-browser">
      <div className="event-toolbar">
        <Tabs
          items={EVENT_TABS.map((value) => ({
            value,
            label: t(`tabs.${value}`),
            icon: value === 'interested' ? 'star' : undefined,
          }))}
          value={tab}
          onValueChange={onTab}
          label={t('tabsLabel')}
          idPrefix="ev"
        />
        <fieldset className="event-types" aria-label={t('typeFilter')}>
          {EVENT_TYPES.map((type) => (
            <Chip key={type} selected={types.has(type)} onClick={() => toggle(type)}>
              {t(`type.${type}`)}
            </Chip>
          ))}
        </fieldset>
        <div className="event-toolbar-end">
          <Segmented
            options={EVENT_VIEWS.map((value) => ({ value, label: t(`view.${value}`), icon: VIEW_ICONS[value] }))}
            value={view}
            onValueChange={onView}
            label={t('viewLabel')}
          />
          {extra}
        </div>
      </div>
      <div className="event-scroll" role="tabpanel" id={`ev-panel-${tab}`} aria-labelledby={`ev-tab-${tab}`}>
        <View communityId={communityId} tab={tab} types={types} selectedId={selectedId} onSelect={onSelect} />
      </div>
    </div>
  )
}
