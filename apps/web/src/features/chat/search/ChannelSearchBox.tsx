/*
 * Offers the way into search from a channel's header: an icon button where the bar is compact, a
 * text field otherwise. The field runs no search itself; Enter or the down arrow hands its text to
 * openSearch along with the community, and the field empties.
 */
import type { Snowflake } from '@kelva/contract/records'
import { IconButton, Input, isComposing, useTopbarContext } from '@kelva/ui'
import { spokenShortcut } from '@kelva/ui/primaryKey'
import { type KeyboardEvent, useState } from 'react'
import { openSearch } from '../../../core/frame/shellStores'
import { useI18nNamespace } from '../../../core/texts/i18n'

/** The search field in the header of a channel. The typed text is taken along to the search. */
export function ChannelSearchBox({ communityId }: { communityId: Snowflake }) {
  const { t } = useI18nNamespace('search')
  const { compact } = useTopbarContext()
  const [text, setText] = useState('')

  if (compact) {
    return (
      <IconButton
        icon="search"
        label={t('topbar.label')}
        aria-haspopup="dialog"
        onClick={() => openSearch({ communityId })}
      />
    )
  }

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    const opens = event.key === 'Enter' || event.key === 'ArrowDown'
    // Other keys pass through untouched, and so do keys pressed during an input method's
    // composition.
    if ((!opens && event.key !== 'Escape') || isComposing(event)) return
    event.preventDefault()
    setText('')
    event.currentTarget.blur()
    // Escape stops short of this, having only cleared and left the field. A text of spaces becomes
    // undefined, so the search opens without a query.
    if (opens) openSearch({ communityId, query: text.trim() || undefined })
  }
  return (
    <Input
      size="sm"
      icon="search"
      role="searchbox"
      enterKeyHint="search"
      className={text ? 'qv-topbar-search has-value' : 'qv-topbar-search'}
      placeholder={t('topbar.placeholder')}
      aria-label={t('topbar.label')}
      aria-keyshortcuts={spokenShortcut('F')}
      value={text}
      onChange={(event) => setText(event.target.value)}
      onKeyDown={onKeyDown}
    />
  )
}
