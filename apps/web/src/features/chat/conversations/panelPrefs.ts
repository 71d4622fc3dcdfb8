import { useState } from 'react'
import { type Aside, useAside } from '../../../core/frame/layoutState'
import { readStoredJson, writeStoredJson } from '../../../core/host/storage'

const PANEL_KEY = 'kelva.dmPanel'

/** Whether the panel of each kind of conversation is open, before anybody has chosen. */
const OPEN_AT_FIRST = { dm: false, group: true }

function isStoredOpen(kind: keyof typeof OPEN_AT_FIRST): boolean {
  const stored = readStoredJson<Record<string, unknown>>(PANEL_KEY, {})[kind]
  return typeof stored === 'boolean' ? stored : OPEN_AT_FIRST[kind]
}

/** The panel beside a conversation. Its state is remembered only where it is part of the page. */
export function useConversationAside(isGroup: boolean): Aside {
  const kind = isGroup ? 'group' : 'dm'
  const [isOpen, setIsOpen] = useState(() => isStoredOpen(kind))
  return useAside(isOpen, (open) => {
    setIsOpen(open)
    writeStoredJson(PANEL_KEY, { ...readStoredJson(PANEL_KEY, {}), [kind]: open })
  })
}
