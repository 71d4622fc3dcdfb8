/*
 * Frames the emoji browser with a row of tabs and, where the caller supplies GIF content, switches
 * between the two. The same generated id prefixes the tabs and the panel so that they can refer to
 * each other.
 */
import { type ReactNode, useId, useState } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { Tabs } from '../Tabs/Tabs'
import { EmojiBrowser, type EmojiBrowserProps } from './EmojiBrowser'
import './EmojiPicker.css'

export type EmojiPickerTab = 'emoji' | 'gif'

export interface EmojiPickerProps extends Omit<EmojiBrowserProps, 'label'> {
  /** Fills a second tab, which exists only with it. */
  gifContent?: ReactNode
  /** The shown tab; without it, the picker keeps its own. */
  tab?: EmojiPickerTab
  onTabChange?: (tab: EmojiPickerTab) => void
  label?: string
  className?: string
}

/** Where an emoji is chosen. */
export function EmojiPicker({ gifContent, tab, onTabChange, label, className, ...browser }: EmojiPickerProps) {
  const text = useUiText()
  const id = useId()
  const [ownTab, setOwnTab] = useState<EmojiPickerTab>('emoji')
  // Without gifContent this is the emoji tab, whatever tab says. Leaving that tab unmounts
  // EmojiBrowser, so coming back starts with an empty search and with the favourites and recents
  // of that moment.
  const shown = gifContent ? (tab ?? ownTab) : 'emoji'
  const name = label ?? text('emoji.label')
  const tabs = [{ value: 'emoji' as const, label: text('emoji.tab.emoji') }]
  return (
    <div role="group" aria-label={name} className={joinClassNames('qv-emojipick', className)}>
      <div className="qv-emojipick-tabs">
        <Tabs<EmojiPickerTab>
          idPrefix={id}
          label={text('emoji.tabs')}
          value={shown}
          items={gifContent ? [...tabs, { value: 'gif', label: text('emoji.tab.gif') }] : tabs}
          onValueChange={(next) => {
            // Kept up to date even while the caller controls tab, which has precedence as long as
            // it is given.
            setOwnTab(next)
            onTabChange?.(next)
          }}
        />
      </div>
      <div
        id={`${id}-panel-${shown}`}
        role="tabpanel"
        aria-labelledby={`${id}-tab-${shown}`}
        className="qv-emojipick-panel"
      >
        {shown === 'gif' ? gifContent : <EmojiBrowser {...browser} label={name} />}
      </div>
    </div>
  )
}
