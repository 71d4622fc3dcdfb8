import type { ReleaseDownload, StaffReleases } from '@kelva/contract/staff/releases'
import { Badge } from '@kelva/ui'
import { ApprovalCard } from '../approvals/ApprovalCard'
import {
  formatStaffBytes,
  MISSING,
  StaffData,
  StaffFactList,
  StaffPanel,
  StaffSectionHeader,
  StaffTile,
  useStaffI18n,
  useStaffPermission,
} from '../kit'
import { useStaffReleases } from './api'
import { MinVersionPanel } from './MinVersionPanel'

/** The desktop versions that people can install, and the oldest one that may still start. */
export function DesktopReleasesPage() {
  const { t } = useStaffI18n()
  const query = useStaffReleases()
  const canEdit = useStaffPermission('settings.manage')
  return (
    <>
      <StaffSectionHeader title={t('sections.releases')} description={t('releases.lead')} />
      <StaffData query={query} rows={5}>
        {(releases) => (
          <>
            <Versions releases={releases} />
            <Installers releases={releases} />
            <div>
              {releases.pendingApproval ? (
                <ApprovalCard approval={releases.pendingApproval} />
              ) : (
                canEdit && <MinVersionPanel releases={releases} />
              )}
            </div>
          </>
        )}
      </StaffData>
    </>
  )
}

function Versions({ releases }: { releases: StaffReleases }) {
  const { t } = useStaffI18n()
  return (
    <div className="staff-tiles">
      <StaffTile label={t('releases.latest')} value={releases.latestVersion ?? MISSING} />
      <StaffTile
        label={t('releases.minimum')}
        value={releases.effectiveMinVersion}
        hint={
          releases.minVersionOverride ? (
            <Badge tone="accent">{t('releases.fromPanel')}</Badge>
          ) : (
            t('releases.fromServer')
          )
        }
      />
    </div>
  )
}

function Installers({ releases: { downloads, updateFeedUrl } }: { releases: StaffReleases }) {
  const { t } = useStaffI18n()
  return (
    <StaffPanel title={t('releases.downloads')}>
      <StaffFactList
        rows={[
          ['Windows (x64)', <Installer key="win" download={downloads.win} />],
          ['Windows (ARM64)', <Installer key="arm" download={downloads.winArm64} />],
          ['macOS', <Installer key="mac" download={downloads.mac} />],
          [t('releases.feed'), updateFeedUrl ?? MISSING],
        ]}
      />
      <p className="qv-t-caption qv-c-3">{t('releases.note')}</p>
    </StaffPanel>
  )
}

const DIGEST_SHOWN = 16

/** Addresses contain spaces and similar characters in encoded form. */
function fileNameOf(url: string): string {
  const name = url.split(/[?#]/)[0]!.split('/').at(-1)!
  try {
    return decodeURIComponent(name)
  } catch {
    return name
  }
}

function Installer({ download: { url, size, sha256 } }: { download: ReleaseDownload }) {
  const { t, lang } = useStaffI18n()
  if (!url) return t('releases.notPublished')
  return (
    <>
      <a href={url} target="_blank" rel="noopener noreferrer" className="qv-link">
        {fileNameOf(url)}
      </a>
      {Boolean(size) && ` · ${formatStaffBytes(size, lang)}`}
      {sha256 && (
        <>
          {' '}
          <code className="qv-t-mono" title={sha256}>{`${sha256.slice(0, DIGEST_SHOWN)}…`}</code>
        </>
      )}
    </>
  )
}
