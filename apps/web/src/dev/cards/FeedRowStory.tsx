import { FeedRow, type FeedRowProps, SectionTitle } from '@kelva/ui'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'

const ROWS: FeedRowProps[] = [
  {
    person: people.pirel,
    icon: 'voice-channel',
    time: '2 dk',
    text: (
      <>
        <b>{people.pirel.name}</b> Oyun Odası’na katıldı
      </>
    ),
  },
  {
    person: people.dagen,
    icon: 'stream',
    time: '6 dk',
    text: (
      <>
        <b>{people.dagen.name}</b> yayın başlattı: Minecraft
      </>
    ),
  },
  {
    person: people.ferin,
    icon: 'mention',
    time: '9 dk',
    text: (
      <>
        <b>{people.ferin.name}</b> seni #genel-sohbet kanalında andı
      </>
    ),
  },
  {
    person: people.lirya,
    icon: 'invite',
    time: '1 sa',
    text: (
      <>
        <b>{people.lirya.name}</b> seni Yazılım Kulübü’ne davet etti
      </>
    ),
  },
  {
    person: people.nuve,
    icon: 'calendar',
    time: '1 sa',
    text: (
      <>
        <b>Film Gecesi</b> 30 dakika içinde başlıyor
      </>
    ),
  },
]

export function FeedRowStory() {
  return (
    <div className="story-sidebar" style={{ width: 300 }}>
      <SectionTitle title="Arkadaş etkinliği" />
      {ROWS.map((row) => (
        <FeedRow key={row.icon} {...row} onClick={doNothing} />
      ))}
    </div>
  )
}
