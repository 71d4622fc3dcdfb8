/*
 * Shows the tabs in their default look, with a count on one of them, and in the underline look.
 * Each bar keeps its own selected value.
 */
import { type TabItem, Tabs } from '@kelva/ui'
import { useState } from 'react'
import { PROFILE_TABS } from '../sample/profile'

const FRIENDS: TabItem[] = [
  { value: 'online', label: 'Çevrimiçi' },
  { value: 'all', label: 'Tümü' },
  { value: 'pending', label: 'Bekleyen', count: 2 },
  { value: 'blocked', label: 'Engellenen' },
]

export function TabsStory() {
  const [friends, setFriends] = useState('online')
  // Needs at least one profile tab; an empty list would throw here on the first render.
  const [profile, setProfile] = useState(PROFILE_TABS[0]!.value)
  return (
    <div className="qv-stage col">
      <Tabs label="Arkadaşlar" items={FRIENDS} value={friends} onValueChange={setFriends} />
      <Tabs variant="underline" label="Profil" items={PROFILE_TABS} value={profile} onValueChange={setProfile} />
    </div>
  )
}
