/*
 * Draws the banner, icon, name, facts and buttons at the top of a community's page. Name and
 * pictures come from the first sample community, while the figures are fixed texts that do not
 * follow from its data.
 */
import { Button, CommunityIcon, Cover, Icon, IconButton, type IconName } from '@kelva/ui'
import { SAMPLE_COMMUNITIES, SAMPLE_DESCRIPTION } from '../sample/communities'
import './communityHome.css'

/**
 * The icon name is also the React key of its entry, so no icon may occur twice. The online count
 * stands apart in the markup because it has a dot instead of an icon.
 */
const STATISTICS: [IconName, string][] = [
  ['members', '13.2K üye'],
  ['calendar', '3 etkinlik'],
  ['voice-channel', '2 aktif oda'],
]

/** The head of a community's home page. */
export function ScreenHero() {
  // The exclamation mark only quiets the type checker: with an empty sample list, reading the
  // banner below would throw.
  const community = SAMPLE_COMMUNITIES[0]!
  return (
    <div className="qv-hero">
      <Cover image={community.banner} seed={5} />
      <div className="qv-hero-row">
        <CommunityIcon community={community} size={92} radius={24} />
        <div className="screen-fill">
          <h1 className="qv-t-h1">
            {community.name}
            <Icon name="verified" size={22} title="Doğrulanmış" style={{ color: '#C9B8FF' }} />
          </h1>
          <p>{SAMPLE_DESCRIPTION}</p>
          <div className="qv-hero-facts qv-t-sm">
            <span>
              <i className="qv-hero-online" />
              2.4K çevrimiçi
            </span>
            {STATISTICS.map(([icon, text]) => (
              <span key={icon}>
                <Icon name={icon} size={15} />
                {text}
              </span>
            ))}
          </div>
        </div>
        <Button icon="invite">Davet Et</Button>
        <Button variant="secondary" icon="check">
          Katıldın
        </Button>
        <IconButton icon="bell" label="Bildirimler" />
        <IconButton icon="share" label="Paylaş" />
      </div>
    </div>
  )
}
