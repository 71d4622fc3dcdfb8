import { PRIMARY_KEY } from '@kelva/ui/primaryKey'
import type { BuiltinShortcut } from '../../core/frame/keybinds'
import { canShow } from '../../core/frame/shellModules'
import { hasPage } from '../../core/routes/pages'

interface ShortcutHelp {
  id: BuiltinShortcut
  keys: readonly string[]
}

/** The built-in shortcuts as they are explained. */
export const SHORTCUT_HELP: readonly ShortcutHelp[] = [
  { id: 'palette', keys: [PRIMARY_KEY, 'K'] },
  { id: 'channelNav', keys: ['Alt', '↑ / ↓'] },
  { id: 'unreadNav', keys: ['Alt', 'Shift', '↑ / ↓'] },
  { id: 'communityNav', keys: [PRIMARY_KEY, 'Alt', '↑ / ↓'] },
  { id: 'markRead', keys: ['Esc'] },
  { id: 'markCommunityRead', keys: ['Shift', 'Esc'] },
  { id: 'mute', keys: [PRIMARY_KEY, 'Shift', 'M'] },
  { id: 'deafen', keys: [PRIMARY_KEY, 'Shift', 'D'] },
  { id: 'inbox', keys: [PRIMARY_KEY, 'I'] },
  { id: 'upload', keys: [PRIMARY_KEY, 'Shift', 'U'] },
  { id: 'emoji', keys: [PRIMARY_KEY, 'E'] },
  { id: 'search', keys: [PRIMARY_KEY, 'F'] },
  { id: 'settings', keys: [PRIMARY_KEY, ','] },
  { id: 'newGroup', keys: [PRIMARY_KEY, 'Shift', 'N'] },
  { id: 'help', keys: [PRIMARY_KEY, '/'] },
]

const NEEDS: Partial<Record<BuiltinShortcut, () => boolean>> = {
  inbox: () => hasPage('/inbox'),
  search: () => canShow('search'),
  settings: () => hasPage('/settings/account'),
  newGroup: () => canShow('group-picker'),
}

/** Those that this build can answer. */
export const workingShortcuts = () => SHORTCUT_HELP.filter(({ id }) => NEEDS[id]?.() ?? true)
