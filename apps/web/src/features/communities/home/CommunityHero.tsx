/*
 * Renders the head of a community's home page from two sources: the loaded home data and the live
 * gateway store. The store decides the event count, the mute state and the invite and nickname
 * rights, while the name, figures and voice rooms come from the home data. The cover doubles as a
 * picker for its focus point when a change handler is passed; the chosen point goes up to the
 * caller and returns through the focus prop. Entries of the membership menu are computed when the
 * menu asks for them, not while rendering.
 */
import type { CommunityHome, HomeLayout } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import {
  Button,
  CommunityIcon,
  Cover,
  Icon,
  IconButton,
  type IconName,
  Menu,
  type MenuEntry,
  Tooltip,
  useToast,
  Verified,
} from '@kelva/ui'
import type { MouseEvent, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { defaultInviteChannel } from '../../../core/communities/communityChannels'
import { canShow } from '../../../core/frame/shellModules'
import { openModal, openNotificationSettings, openReport } from '../../../core/frame/shellStores'
import { copyText } from '../../../core/host/clipboard'
import { linkOrigin } from '../../../core/host/config'
import { isMuteActive } from '../../../core/notifications/mutes'
import { hasCommunityPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { toCommunityView } from '../../../core/realtime/views'
import { formatCompactNumber } from '../../../core/texts/format'
import { useLanguage } from '../../../core/texts/i18n'

type Focus = HomeLayout['bannerFocus']

interface CommunityHeroProps {
  communityId: Snowflake
  home: CommunityHome
  /** The point of the cover to keep in view. */
  focus: Focus
  /** Starts editing the page; absent without the right to. */
  onEdit?: () => void
  /** While the page is edited, a click on the cover chooses the point. */
  onFocusChange?: (focus: Focus) => void
}

/** The head of a community's home page: its name and picture, and a member's daily actions. */
export function CommunityHero({ communityId, home, focus, onEdit, onFocusChange }: CommunityHeroProps) {
  const { t } = useTranslation('community')
  // Can be undefined when the store doesn't hold this community; the icon is then built from the
  // home data instead.
  const community = useGatewayStore((state) => state.communities[communityId])
  const { name, description, verified, iconUrl, iconArt } = home.community
  return (
    <header className="chero">
      <HeroCover home={home} focus={focus} onFocusChange={onFocusChange} />
      <div className="chero-row">
        <CommunityIcon
          community={
            community ? toCommunityView(community) : { id: communityId, name, icon: { src: iconUrl, art: iconArt } }
          }
          size={92}
          radius={24}
        />
        <div className="chero-text">
          <h1 className="qv-t-h1 chero-name">
            {name}
            {verified && <Verified size={22} label={t('hero.verified')} />}
          </h1>
          {description && <p className="qv-t-body qv-c-2">{description}</p>}
          <HeroStats communityId={communityId} home={home} />
        </div>
        <HeroActions communityId={communityId} home={home} onEdit={onEdit} />
      </div>
    </header>
  )
}

/**
 * Turns a fraction into a whole percentage: 0.333 becomes 33.
 */
const percent = (fraction: number) => Math.round(fraction * 100)
/**
 * Clamps to the range 0 to 1, so a pointer position slightly past the edge, such as -0.01, is
 * stored as 0.
 */
const inside = (fraction: number) => Math.min(1, Math.max(0, fraction))

function HeroCover({ home, focus, onFocusChange }: Pick<CommunityHeroProps, 'home' | 'focus' | 'onFocusChange'>) {
  const { bannerUrl = null, bannerArt = null } = home.community
  // Focus is kept as fractions of the cover, while Cover and the marker both use percentages, so
  // they share this one conversion.
  const position = { x: percent(focus.x), y: percent(focus.y) }
  // Stays undefined without onFocusChange, and that one value switches off the click handler, the
  // is-choosing class and the marker together.
  const choose =
    onFocusChange &&
    ((event: MouseEvent<HTMLElement>) => {
      // currentTarget is the cover's own element, whereas target could be the picture or the
      // marker inside it and give the wrong box. The box and the pointer are both measured from
      // the viewport, so scrolling doesn't shift the result.
      const { left, top, width, height } = event.currentTarget.getBoundingClientRect()
      // With a cover starting at 100 and 800 wide, a click at 300 gives (300 - 100) / 800 = 0.25,
      // which is drawn as 25%.
      onFocusChange({ x: inside((event.clientX - left) / width), y: inside((event.clientY - top) / height) })
    })
  // The marker also needs a bannerUrl, so a cover that has just bannerArt, or neither, can still
  // be clicked but shows no marker.
  return (
    <div className={`chero-cover ${choose ? 'is-choosing' : ''}`} onClick={choose}>
      <Cover image={{ src: bannerUrl, art: bannerArt }} seed={5} focus={position} />
      {choose && bannerUrl && (
        <i className="chero-focus" style={{ left: `${position.x}%`, top: `${position.y}%` }} aria-hidden="true" />
      )}
    </div>
  )
}

function HeroStats({ communityId, home }: { communityId: Snowflake; home: CommunityHome }) {
  const { t } = useTranslation('community')
  const language = useLanguage()
  const events = useGatewayStore(({ communities }) => {
    // A community missing from the store counts as having no events. Otherwise running and coming
    // events are added up: 2 active and 3 upcoming give 5.
    const { activeEventsCount = 0, upcomingEventsCount = 0 } = communities[communityId] ?? {}
    return activeEventsCount + upcomingEventsCount
  })
  const rooms = home.voiceRooms.length
  const count = (n: number) => formatCompactNumber(n, language)
  const stat = (icon: IconName, text: ReactNode) => (
    <span>
      <Icon name={icon} size={16} />
      {text}
    </span>
  )
  // Online and member figures are shown even at 0, while events and voice rooms appear from 1
  // upwards. Those two pass a plain number as count, which i18next uses to pick the plural form.
  return (
    <div className="chero-stats">
      <span>
        <i className="chero-online" aria-hidden="true" />
        {t('hero.online', { n: count(home.stats.onlineCount) })}
      </span>
      {stat('members', t('hero.members', { n: count(home.stats.memberCount) }))}
      {events > 0 && stat('calendar', t('hero.events', { count: events }))}
      {rooms > 0 && stat('voice-channel', t('hero.voiceRooms', { count: rooms }))}
    </div>
  )
}

function HeroActions({ communityId, home, onEdit }: Pick<CommunityHeroProps, 'communityId' | 'home' | 'onEdit'>) {
  const { t } = useTranslation('community')
  const { toast } = useToast()
  const joinedMenu = useJoinedMenu(communityId, home)
  // Inviting needs a channel to invite to, so without a default one the button is left out.
  const canInvite = useGatewayStore((state) => defaultInviteChannel(state, communityId) !== null)
  const isMuted = useGatewayStore((state) => isMuteActive(state.notificationSettings[communityId]))

  async function share() {
    const isCopied = await copyText(`${linkOrigin}/c/${communityId}`)
    if (isCopied) toast({ id: 'copied', tone: 'success', title: t('hero.linkCopied') })
    else toast({ id: 'copied', tone: 'error', title: t('invite.copyFailed') })
  }
  // The tooltip already shows the label, so nativeTitle is switched off to avoid a second hint;
  // the label stays on the button as its name.
  const iconAction = (icon: IconName, label: string, onClick: () => void) => (
    <Tooltip content={label}>
      <IconButton icon={icon} label={label} nativeTitle={false} onClick={onClick} />
    </Tooltip>
  )
  // The bell shows the current mute state, but clicking it opens the settings and changes nothing
  // by itself. Editing depends on onEdit being passed, so the caller controls who gets that
  // button.
  return (
    <div className="chero-actions">
      {canInvite && (
        <Button icon="invite" onClick={() => openModal({ kind: 'invite', communityId })}>
          {t('hero.invite')}
        </Button>
      )}
      <Menu items={joinedMenu} align="end" label={t('hero.joined')}>
        <Button variant="secondary" icon="check">
          {t('hero.joined')}
        </Button>
      </Menu>
      {canShow('notification-settings') &&
        iconAction(isMuted ? 'bell-off' : 'bell', t('hero.notifications'), () =>
          openNotificationSettings({ kind: 'community', communityId }),
        )}
      {iconAction('share', t('hero.share'), share)}
      {onEdit && iconAction('edit', t('hero.edit'), onEdit)}
    </div>
  )
}

/** The menu entries for the user's own membership. */
function useJoinedMenu(communityId: Snowflake, home: CommunityHome): () => MenuEntry[] {
  const { t } = useTranslation('community')
  const language = useLanguage()
  const navigate = useNavigate()
  // Returns a function so that the store is read at the time of the call: permissions and the user
  // are then current, without this hook subscribing to them.
  return () => {
    const state = useGatewayStore.getState()
    const userId = state.me?.id
    // Ownership changes the head line and removes the divider, report and leave. With no user
    // loaded, the comparison fails and the entries for a plain member are built.
    const isOwner = userId === home.community.ownerId
    // English uses the en-GB order with the day first; every other language value falls to tr-TR.
    const since = new Date(home.member.joinedAt).toLocaleDateString(language === 'en' ? 'en-GB' : 'tr-TR')
    // Either permission is enough, since the entry opens the nickname window for the user's own
    // id.
    const mayRename =
      hasCommunityPermission(state, communityId, 'CHANGE_NICKNAME') ||
      hasCommunityPermission(state, communityId, 'MANAGE_NICKNAMES')
    // Conditions that fail leave a false value in the array rather than shortening it, so Menu has
    // to skip such entries. An owner without the nickname rights is left with the head line and
    // browsing.
    return [
      { head: isOwner ? t('hero.ownerNote') : t('hero.memberSince', { date: since }) },
      mayRename &&
        userId !== undefined && {
          id: 'nickname',
          icon: 'edit',
          label: t('menu.nickname'),
          onSelect: () => openModal({ kind: 'nickname', communityId, userId }),
        },
      {
        id: 'browse',
        icon: 'list',
        label: t('home.browseChannels'),
        onSelect: () => navigate(`/c/${communityId}/channels`),
      },
      !isOwner && '-',
      !isOwner &&
        canShow('report') && {
          id: 'report',
          icon: 'report',
          label: t('menu.report'),
          onSelect: () => openReport({ kind: 'community', community: home.community }),
        },
      !isOwner && {
        id: 'leave',
        icon: 'logout',
        label: t('menu.leave'),
        danger: true,
        onSelect: () => openModal({ kind: 'leave', communityId }),
      },
    ]
  }
}
