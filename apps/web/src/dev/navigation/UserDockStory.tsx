/*
 * Shows two user docks: one with a working microphone and a status menu, and one fixed as muted
 * and deafened.
 */
import { type MenuEntry, UserDock } from '@kelva/ui'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'
import { useMicrophone } from '../useMicrophone'

/**
 * Mixes a heading, choices and '-' as the divider. The entries have no handlers, so the check
 * stays on the first choice.
 */
const STATUS_MENU: MenuEntry[] = [
  { head: 'Durum' },
  { label: 'Çevrimiçi', icon: 'check', checked: true },
  { label: 'Boşta' },
  { label: 'Rahatsız etmeyin' },
  { label: 'Görünmez' },
  '-',
  { label: 'Özel durum belirle', icon: 'edit' },
]

export function UserDockStory() {
  const microphone = useMicrophone()
  return (
    <div className="story-sidebar story-list" style={{ width: 264 }}>
      <UserDock person={people.lavo} {...microphone} statusMenu={STATUS_MENU} onOpenSettings={doNothing} />
      <UserDock person={people.nuve} micOff deafened />
    </div>
  )
}
