/*
 * Shows two channel categories that fold separately, the first open and the second closed. The
 * active channel is kept by name, and a click on a row of the first category moves it.
 */
import { CategoryHeader, ChannelRow } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { SAMPLE_CHANNEL_ROWS } from '../sample/menus'

/**
 * Ties the header to the list it folds. The element with this id stays on the page when its rows
 * are gone, so the reference keeps its target. The id has to be unique within the gallery.
 */
const LIST_ID = 'gallery-chat-channels'

export function ChannelRowStory() {
  const [chatCollapsed, setChatCollapsed] = useState(false)
  const [archiveCollapsed, setArchiveCollapsed] = useState(true)
  // Rows are matched and keyed by name, so names must differ. The active row hides its unread
  // mark, which returns once another row is chosen.
  const [active, setActive] = useState('genel-sohbet')
  return (
    <div className="story-sidebar" style={{ width: 264 }}>
      <CategoryHeader
        label="Sohbet"
        hover
        controls={LIST_ID}
        collapsed={chatCollapsed}
        onToggle={setChatCollapsed}
        onAdd={doNothing}
      />
      <div id={LIST_ID}>
        {!chatCollapsed &&
          SAMPLE_CHANNEL_ROWS.map((row) => (
            <ChannelRow
              key={row.name}
              {...row}
              active={row.name === active}
              unread={row.unread && row.name !== active}
              onClick={(event) => {
                // Cancels the browser's default action, so a click changes only the selection.
                event.preventDefault()
                setActive(row.name)
              }}
              onInvite={doNothing}
              onSettings={doNothing}
            />
          ))}
      </div>
      <CategoryHeader label="Arşiv" collapsed={archiveCollapsed} onToggle={setArchiveCollapsed} onAdd={doNothing} />
      {!archiveCollapsed && <ChannelRow type="announcement" name="eski-duyurular" muted />}
    </div>
  )
}
