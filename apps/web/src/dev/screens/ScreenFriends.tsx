/*
 * Draws a row of friend tiles from the sample people, with a closing tile for adding one. Each
 * person goes whole to Friend, which derives the status and the activity badge from the person's
 * activity.
 */
import { Avatar, Icon } from '@kelva/ui'
import { ACTIVITY_ICONS } from '@kelva/ui/activity'
import '@kelva/ui/components/Card/Card.css'
import { people, type SamplePerson } from '../sample/people'
import './home.css'

const { nuve, pirel, tiko, ferin, obel, lirya, suvo, dagen, zefa } = people
/**
 * The order here is the order on screen. The entries are the same objects as in people, which the
 * comparison with pirel in Friend relies on.
 */
const ONLINE = [nuve, pirel, tiko, ferin, obel, lirya, suvo, dagen, zefa]

/** The friends who are online, side by side. */
export const ScreenFriends = () => (
  <section className="qv-card qv-people" aria-label="Çevrimiçi arkadaşlar">
    {ONLINE.map((person) => (
      <Friend key={person.id} person={person} />
    ))}
    <div className="screen-friend">
      <span className="screen-friend-add">
        <Icon name="invite" size={20} />
      </span>
      Ekle
    </div>
  </section>
)

function Friend({ person }: { person: SamplePerson }) {
  const type = person.activity?.type
  // Without an activity, type and icon are undefined and no badge is drawn. A streaming activity
  // also replaces the person's own status on the avatar.
  const icon = type && ACTIVITY_ICONS[type]
  return (
    <div className="screen-friend">
      <span className="screen-friend-picture">
        <Avatar
          person={person}
          size={52}
          status={type === 'streaming' ? 'streaming' : person.status}
          speaking={person === pirel}
          decorative
        />
        {icon && (
          <span className="screen-friend-activity">
            <Icon name={icon} size={11} />
          </span>
        )}
      </span>
      {person.name}
    </div>
  )
}
