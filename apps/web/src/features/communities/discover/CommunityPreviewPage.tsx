import { Button, EmptyState, Skeleton } from '@kelva/ui'
import { Link, useNavigate, useParams } from 'react-router'
import { useDiscoveryPreview } from '../../../core/communities/discovery'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { PreviewDetails } from './PreviewDetails'
import { PreviewHero } from './PreviewHero'
import { PreviewSections } from './PreviewSections'
import './preview.css'

/** The router numbers its own history entries, so a back button can stay inside the application. */
const hasEarlierPage = () => ((window.history.state as { idx?: number } | null)?.idx ?? 0) > 0

/** A public community as people see it before they join. */
export function CommunityPreviewPage() {
  const { t } = useI18nNamespace('discover')
  const { slug = '' } = useParams()
  const navigate = useNavigate()
  const { data: preview, isPending, error } = useDiscoveryPreview(slug)
  const isJoined = useGatewayStore((state) => (preview ? preview.community.id in state.communities : false))

  if (isPending) return <CommunityPreviewSkeleton />
  if (!preview) return <MissingPreview isUnknown={error instanceof ApiError && error.status === 404} />
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={preview.community.name}>
      <div className="dprev-scroll">
        <div className="dprev">
          <Button
            variant="ghost"
            size="sm"
            icon="back"
            className="dprev-back"
            onClick={() => (hasEarlierPage() ? navigate(-1) : navigate('/discover'))}
          >
            {t('preview.back')}
          </Button>
          <PreviewHero slug={slug} preview={preview} isJoined={isJoined} />
          <div className="dprev-columns">
            <PreviewSections preview={preview} isJoined={isJoined} />
            <PreviewDetails preview={preview} />
          </div>
        </div>
      </div>
    </main>
  )
}

function MissingPreview({ isUnknown }: { isUnknown: boolean }) {
  const { t } = useI18nNamespace('discover')
  const action = (
    <Link to="/discover" className="qv-btn qv-btn--secondary">
      {t('preview.back')}
    </Link>
  )
  return (
    <main className="qv-panel qv-panel--content qv-main dprev-missing">
      {isUnknown ? (
        <EmptyState
          kind="not-found"
          headingLevel={1}
          title={t('preview.notFound')}
          description={t('preview.notFoundBody')}
          action={action}
        />
      ) : (
        <EmptyState kind="server-error" headingLevel={1} action={action} />
      )}
    </main>
  )
}

function CommunityPreviewSkeleton() {
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-busy="true">
      <div className="dprev-scroll" aria-hidden="true">
        <div className="dprev">
          <Skeleton h={248} r={18} />
          <div className="dprev-columns">
            <div className="dprev-main">
              <Skeleton h={140} r={14} />
              <Skeleton h={180} r={14} />
            </div>
            <div className="dprev-side">
              <Skeleton h={90} r={14} />
              <Skeleton h={160} r={14} />
            </div>
          </div>
        </div>
      </div>
    </main>
  )
}
