import { compareReleaseVersions, RELEASE_VERSION_PATTERN, type StaffReleases } from '@kelva/contract/staff/releases'
import { Button, Input } from '@kelva/ui'
import { useState } from 'react'
import { ReasonConfirmDialog, StaffPanel, staffQueryKeys, useLastingDialog, useStaffI18n, useStaffWrite } from '../kit'
import { requestMinVersion } from './api'
import './releases.css'

const VERSION_MAX = 20

/** Requests another minimum version, which needs a second person's approval. */
export function MinVersionPanel({ releases }: { releases: StaffReleases }) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const { latestVersion: latest, envMinVersion: env, minVersionOverride } = releases
  const [version, setVersion] = useState('')
  const openDialog = useLastingDialog()

  const isVersion = RELEASE_VERSION_PATTERN.test(version)
  const isTooHigh = isVersion && latest !== null && compareReleaseVersions(version, latest) > 0
  const error = version && !isVersion ? t('releases.format') : isTooHigh ? t('releases.tooHigh', { latest }) : undefined

  const request = (target: string | null, reason: string) =>
    write(() => requestMinVersion(target, reason), {
      done: t('approvals.requestedToast'),
      refresh: [staffQueryKeys.releases],
    }).then(() => setVersion(''))

  /** Null requests the server's own setting. */
  const ask = (wanted: string | null) =>
    openDialog((close) => (
      <ReasonConfirmDialog
        destructive
        title={wanted === null ? t('releases.resetTitle', { env }) : t('releases.setTitle', { version: wanted })}
        description={t('releases.confirm')}
        confirmLabel={t('releases.request')}
        onConfirm={(reason) => request(wanted, reason)}
        onClose={close}
      />
    ))

  return (
    <StaffPanel title={t('releases.change')} description={t('releases.changeHelp', { env })}>
      <form
        className="staff-min-version"
        onSubmit={(event) => {
          event.preventDefault()
          if (isVersion && !isTooHigh) ask(version)
        }}
      >
        <Input
          label={t('releases.version')}
          error={error}
          value={version}
          maxLength={VERSION_MAX}
          placeholder={latest ?? '1.0.0'}
          autoComplete="off"
          spellCheck={false}
          onChange={(event) => setVersion(event.target.value.trim())}
        />
        <div className="staff-min-version-actions">
          {minVersionOverride && (
            <Button type="button" variant="ghost" onClick={() => ask(null)}>
              {t('releases.reset')}
            </Button>
          )}
          <Button type="submit" disabled={!isVersion || isTooHigh}>
            {t('releases.request')}
          </Button>
        </div>
      </form>
    </StaffPanel>
  )
}
