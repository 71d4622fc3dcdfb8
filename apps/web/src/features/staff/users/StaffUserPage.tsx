import { useParams } from 'react-router'
import { StaffRecord } from '../directory/StaffRecord'
import { useStaffI18n } from '../kit'
import { useStaffUser } from './api'
import { StaffUserDetailView } from './StaffUserDetailView'

/** One account: what is known of it, and what the staff may do about it. */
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
