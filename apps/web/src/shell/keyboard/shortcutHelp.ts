import { type BuiltinShortcut, PRIMARY_MODIFIER } from '../../core/frame/keybinds'
import { canShow } from '../../core/frame/shellModules'
import { hasPage } from '../../core/routes/pages'

const PRIMARY = PRIMARY_MODIFIER === 'Meta' ? '⌘' : 'Ctrl'

interface ShortcutHelp {
  id: BuiltinShortcut
  keys: readonly string[]
}

/** The built-in shortcuts as they are explained. */
export const SHORTCUT_HELP: readonly ShortcutHelp[] = [
  { id: 'palette', keys: [PRIMARY, 'K'] },
  { id: 'channelNav', keys: ['Alt', '↑ / ↓'] },
  { id: 'unreadNav', keys: ['Alt', 'Shift', '↑ / ↓'] },
  { id: 'communityNav', keys: [PRIMARY, 'Alt', '↑ / ↓'] },
  { id: 'markRead', keys: ['Esc'] },
  { id: 'markCommunityRead', keys: ['Shift', 'Esc'] },
  { id: 'mute', keys: [PRIMARY, 'Shift', 'M'] },
  { id: 'deafen', keys: [PRIMARY, 'Shift', 'D'] },
  { id: 'inbox', keys: [PRIMARY, 'I'] },
  { id: 'upload', keys: [PRIMARY, 'Shift', 'U'] },
  { id: 'emoji', keys: [PRIMARY, 'E'] },
  { id: 'search', keys: [PRIMARY, 'F'] },
  { id: 'settings', keys: [PRIMARY, ','] },
  { id: 'newGroup', keys: [PRIMARY, 'Shift', 'N'] },
  { id: 'help', keys: [PRIMARY, '/'] },
]

const NEEDS: Partial<Record<BuiltinShortcut, () => boolean>> = {
  inbox: () => hasPage('/inbox'),
  search: () => canShow('search'),
  settings: () => hasPage('/settings/account'),
  newGroup: () => canShow('group-picker'),
}

/** Those that this build can answer. */
export const workingShortcuts = () => SHORTCUT_HELP.filter(({ id }) => NEEDS[id]?.() ?? true)
