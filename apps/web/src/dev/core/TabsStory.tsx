import { type TabItem, Tabs } from '@kelva/ui'
import { useState } from 'react'

const FRIENDS: TabItem[] = [
  { value: 'online', label: 'Çevrimiçi' },
  { value: 'all', label: 'Tümü' },
  { value: 'pending', label: 'Bekleyen', count: 2 },
  { value: 'blocked', label: 'Engellenen' },
]
const PROFILE: TabItem[] = [
  { value: 'overview', label: 'Genel Bakış' },
  { value: 'activity', label: 'Etkinlik' },
  { value: 'mutual', label: 'Ortaklar', count: 15 },
  { value: 'gallery', label: 'Galeri' },
]

export function TabsStory() {
  const [friends, setFriends] = useState('online')
  const [profile, setProfile] = useState('overview')
  return (
    <div className="qv-stage col">
      <Tabs label="Arkadaşlar" items={FRIENDS} value={friends} onValueChange={setFriends} />
      <Tabs variant="underline" label="Profil" items={PROFILE} value={profile} onValueChange={setProfile} />
    </div>
  )
}
