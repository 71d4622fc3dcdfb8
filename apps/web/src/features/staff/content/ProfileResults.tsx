/*
 * Draws found communities and profiles as list items, each with a link to its staff page and a way
 * to clear some of its fields. A row prepares the link and the properties of the dialog, and
 * Actions checks the permission and opens the dialog with them. What differs between the two kinds
 * is therefore plain data: the texts, the list of fields from the contract and the address of the
 * request.
 */
import {
  COMMUNITY_CLEAR_FIELDS,
  type ContentCommunity,
  type ContentProfile,
  PROFILE_CLEAR_FIELDS,
} from '@kelva/contract/staff/content'
import { Badge, Button } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { path } from '../../../core/server/api'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { formatStaffNumber, StaffPersonChip, useLastingDialog, useStaffI18n, useStaffPermission } from '../kit'
import { ClearFieldsDialog, type ClearFieldsDialogProps } from './ClearFieldsDialog'
import '../kit/staffLists.css'

/** A link to the page of a result, and a button to clear parts of it. */
function Actions({ link, clearing }: { link: ReactNode; clearing: Omit<ClearFieldsDialogProps, 'onClose'> }) {
  const { t } = useStaffI18n()
  // Clearing needs the same permission as removing messages and files. Without it, only the link
  // is left.
  const mayClear = useStaffPermission('content.remove')
  // The prepared properties are spread into the dialog, and onClose comes from the function that
  // useLastingDialog passes in. That is why the type of clearing omits onClose.
  const openDialog = useLastingDialog()
  return (
    <div className="staff-item-foot">
      {link}
      {mayClear && (
        <Button
          size="sm"
          variant="danger-ghost"
          icon="delete"
          onClick={() => openDialog((close) => <ClearFieldsDialog {...clearing} onClose={close} />)}
        >
          {t('content.clear')}
        </Button>
      )}
    </div>
  )
}

/**
 * The identifier goes into two addresses: the staff page behind the link and the request that
 * clears fields. The badge and the description take no room when the community is not suspended or
 * has no description.
 */
export const ContentCommunityResult = recordRow(function ContentCommunityResult({
  community,
}: {
  community: ContentCommunity
}) {
  // The language is needed because the member count is formatted first and then placed into the
  // translated text as a finished string.
  const { t, lang } = useStaffI18n()
  const { id, name, suspended, memberCount, createdAt, description, owner } = community
  return (
    <li className="staff-item">
      <div className="staff-item-head">
        <span className="qv-t-label">{name}</span>
        {suspended && <Badge tone="danger">{t('communities.suspended')}</Badge>}
        <span className="qv-t-caption qv-c-3">
          {`${t('communities.members', { value: formatStaffNumber(memberCount, lang) })} · `}
          <RelativeTime date={createdAt} />
        </span>
      </div>
      {description && <p className="qv-t-sm staff-item-text">{description}</p>}
      <StaffPersonChip user={owner} />
      <Actions
        link={
          <Link to={path`/staff/communities/${id}`} className="qv-btn qv-btn--secondary qv-btn--sm">
            {t('content.openCommunity')}
          </Link>
        }
        clearing={{
          title: t('content.clearCommunityTitle', { name }),
          description: t('content.clearCommunityDescription'),
          fields: COMMUNITY_CLEAR_FIELDS,
          path: path`/staff/content/communities/${id}/clear`,
        }}
      />
    </li>
  )
}, 'li')

/**
 * The identifier and the name come from the user inside the profile: user.id builds both
 * addresses, and displayName fills the title of the dialog. Status, biography and pronouns are
 * optional. The separator belongs to the pronouns, so without them the caption holds only the
 * time.
 */
export const ContentProfileResult = recordRow(function ContentProfileResult({ profile }: { profile: ContentProfile }) {
  const { t } = useStaffI18n()
  const { user, status, bio, pronouns, createdAt } = profile
  return (
    <li className="staff-item">
      <StaffPersonChip user={user} />
      {status && <p className="qv-t-sm staff-item-text">{status}</p>}
      {bio && <p className="qv-t-sm staff-item-text">{bio}</p>}
      <span className="qv-t-caption qv-c-3">
        {pronouns && `${pronouns} · `}
        <RelativeTime date={createdAt} />
      </span>
      <Actions
        link={
          <Link to={path`/staff/users/${user.id}`} className="qv-btn qv-btn--secondary qv-btn--sm">
            {t('content.openUser')}
          </Link>
        }
        clearing={{
          title: t('content.clearProfileTitle', { name: user.displayName }),
          description: t('content.clearProfileDescription'),
          fields: PROFILE_CLEAR_FIELDS,
          path: path`/staff/content/users/${user.id}/clear`,
        }}
      />
    </li>
  )
}, 'li')
