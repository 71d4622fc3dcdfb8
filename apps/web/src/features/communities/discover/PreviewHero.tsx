/*
 * Draws the head of a community preview: cover, icon, name, current figures and the actions open
 * to the visitor. The slug travels beside the preview because joining and the shared link address
 * the community by slug, while the button for opening it goes by id. The caller decides isJoined,
 * which swaps the main button between opening and joining.
 */
import type { DiscoveryPreview } from '@kelva/contract/discovery'
import { Button, CommunityIcon, Cover, Icon, IconButton, useToast, Verified } from '@kelva/ui'
import { useNavigate } from 'react-router'
import { useSessionStore } from '../../../core/account/session'
import { summaryToCommunityView } from '../../../core/communities/communities'
import { joinDiscoveredCommunity } from '../../../core/communities/discovery'
import { canShow } from '../../../core/frame/shellModules'
import { openReport } from '../../../core/frame/shellStores'
import { copyText } from '../../../core/host/clipboard'
import { linkOrigin } from '../../../core/host/config'
import { formatCompactNumber } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'

/**
 * One fixed seed, so Cover gets the same value whatever the community.
 */
const BANNER_SEED = 5

interface PreviewHeroProps {
  slug: string
  preview: DiscoveryPreview
  isJoined: boolean
}

export function PreviewHero({ slug, preview, isJoined }: PreviewHeroProps) {
  const { t } = useI18nNamespace('discover')
  const { community } = preview
  // The cover and icon take this converted view, while the name, badge and description are read
  // from the community itself.
  const view = summaryToCommunityView(community)
  return (
    <header className="dprev-hero">
      <div className="dprev-banner" aria-hidden="true">
        <Cover image={view.banner} seed={BANNER_SEED} />
      </div>
      <div className="dprev-hero-body">
        <CommunityIcon community={view} size={88} radius={24} />
        <div className="dprev-hero-text">
          <h1 className="dprev-name">
            <span>{community.name}</span>
            {community.verified && <Verified size={22} label={t('preview.verified')} />}
          </h1>
          {community.description && <p>{community.description}</p>}
          <Stats preview={preview} />
        </div>
        <Actions slug={slug} preview={preview} isJoined={isJoined} />
      </div>
    </header>
  )
}

function Stats({ preview }: { preview: DiscoveryPreview }) {
  const { t } = useI18nNamespace('discover')
  const language = useLanguage()
  // The count goes in raw, since i18next picks plural forms by it, and formatted carries the
  // shortened number for display.
  const counted = (text: 'online' | 'members', count: number) =>
    t(`preview.${text}`, { count, formatted: formatCompactNumber(count, language) })
  const { newMembers7d } = preview.stats
  // New members are left out at 0, while the online and member counts are shown even then.
  return (
    <p className="dprev-stats">
      <span className="dprev-dot is-online">{counted('online', preview.onlineCount)}</span>
      <span className="dprev-dot">{counted('members', preview.memberCount)}</span>
      {newMembers7d > 0 && (
        <span>
          <Icon name="sparkle" size={14} />
          {t('preview.newThisWeek', { count: newMembers7d })}
        </span>
      )}
    </p>
  )
}

function Actions({ slug, preview: { community, memberCount }, isJoined }: PreviewHeroProps) {
  const { t } = useI18nNamespace('discover')
  const navigate = useNavigate()
  const { toast } = useToast()
  const { isBusy: isJoining, run } = useAction()
  // Without a signed-in user the left side is undefined and matches no owner id, so the report
  // button then depends on canShow alone.
  const isOwner = useSessionStore((state) => state.me?.id === community.ownerId)

  async function share() {
    // Encoding keeps the slug within one path segment: 'a/b' becomes 'a%2Fb'. Both outcomes use
    // the toast id 'copied', so success and failure count as the same toast.
    if (await copyText(`${linkOrigin}/discover/c/${encodeURIComponent(slug)}`)) {
      toast({ tone: 'success', title: t('preview.linkCopied'), id: 'copied' })
    } else toast({ id: 'copied', tone: 'error', title: t('preview.copyFailed') })
  }

  const { id, name, iconUrl, iconArt } = community
  // The join button takes its loading state from the same useAction that runs the join. For a
  // report, memberCount has to be added by hand, because it sits on the preview and not on the
  // community.
  return (
    <div className="dprev-actions">
      {isJoined ? (
        <Button variant="secondary" iconRight="chevron-right" onClick={() => navigate(`/c/${id}`)}>
          {t('preview.open')}
        </Button>
      ) : (
        <Button loading={isJoining} onClick={() => run(() => joinDiscoveredCommunity(slug, navigate))}>
          {t('preview.join')}
        </Button>
      )}
      <IconButton icon="share" label={t('preview.share')} onClick={share} />
      {!isOwner && canShow('report') && (
        <IconButton
          icon="report"
          label={t('preview.report')}
          onClick={() => openReport({ kind: 'community', community: { id, name, iconUrl, iconArt, memberCount } })}
        />
      )}
    </div>
  )
}
