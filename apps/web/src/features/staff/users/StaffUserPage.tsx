/*
 * Takes the account's id from the route, queries it and leaves the frame to the shared record
 * component, which passes the loaded detail on to the view.
 */
import { useParams } from 'react-router'
import { StaffRecord } from '../directory/StaffRecord'
import { useStaffI18n } from '../kit'
import { useStaffUser } from './api'
import { StaffUserDetailView } from './StaffUserDetailView'

/** One account: its details, and the staff's actions. */
export function StaffUserPage() {
  const { t } = useStaffI18n()
  const { userId = '' } = useParams()
  const query = useStaffUser(userId)
  return (
    <StaffRecord listPath="/staff/users" query={query} notFound={t('users.notFound')} avatars>
      {(detail) => <StaffUserDetailView detail={detail} />}
    </StaffRecord>
  )
}
