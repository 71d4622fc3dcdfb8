import { claimFocus } from '@kelva/ui'
import { type RefObject, useEffect } from 'react'
import type { Snowflake } from '../../../core/records'

let awaited: Snowflake | null = null

/** Whoever has just started a thread writes in it next: its message box takes the focus as soon as it is there. */
export function writeNextIn(channelId: Snowflake): void {
  awaited = channelId
}

export function useFirstWords(channelId: Snowflake, area: RefObject<HTMLTextAreaElement | null>): void {
  useEffect(() => {
    if (awaited !== channelId || !area.current) return
    awaited = null
    claimFocus(area.current)
  }, [channelId, area])
}
