/*
 * Shows three notification rows in one list: a mention by a person, an event of a community and a
 * plain notice. The first two work out whether they are unread from a shared list of read keys, so
 * opening one leaves the other as it was. The third has neither a key nor a handler, and nothing
 * here changes it.
 */
import { Button, NotificationRow } from '@kelva/ui'
import { useState } from 'react'
import { sampleCommunity } from '../sample/communities'
import { TALK_LINES } from '../sample/messages'
import { people } from '../sample/people'

export function NotificationRowStory() {
  // Empty at first, so both keyed rows begin unread. It lives in the component: mounting the story
  // again makes them unread again.
  const [read, setRead] = useState<readonly string[]>([])
  const unread = (key: string) => !read.includes(key)
  // Appends through the updater form, so two calls before the next render both count. Opening the
  // mention twice stores its key twice, which does no harm because `unread` asks only whether the
  // key is there.
  const markRead = (key: string) => setRead((keys) => [...keys, key])
  return (
    <div
      className="story-list"
      style={{ maxWidth: 420, margin: 20, padding: 8, borderRadius: 18, background: 'var(--bg-float)' }}
    >
      <NotificationRow
        person={people.ferin}
        icon="mention"
        title={
          <>
            <b>{people.ferin.name}</b> seni andı
          </>
        }
        context="#genel-sohbet · Pixel World"
        preview={`@${people.lavo.name} ${TALK_LINES.ferin}`}
        time="9 dk"
        timeLabel="18 Ekim 2026 Pazar 21:24"
        unread={unread('mention')}
        onOpen={() => markRead('mention')}
        actions={
          <>
            <Button size="sm" variant="secondary" icon="reply">
              Yanıtla
            </Button>
            {unread('mention') && (
              <Button size="sm" variant="ghost" icon="check" onClick={() => markRead('mention')}>
                Okundu
              </Button>
            )}
            <Button size="sm" variant="ghost" iconRight="chevron-right">
              Git
            </Button>
          </>
        }
      />
      <NotificationRow
        community={sampleCommunity('film-kulubu')}
        icon="calendar"
        title={
          <>
            <b>Cuma Film Gecesi</b> 30 dakika içinde başlıyor
          </>
        }
        context="Film Kulübü · Film Gecesi"
        time="1 sa"
        unread={unread('event')}
        onOpen={() => markRead('event')}
      />
      <NotificationRow
        icon="info"
        title={<b>KELVA’ya hoş geldin!</b>}
        context="Profilini tamamla, toplulukları keşfet."
        time="3 gün"
      />
    </div>
  )
}
