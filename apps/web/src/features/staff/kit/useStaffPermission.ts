import { hasStaffPermission, type StaffPermission } from '@kelva/contract/staff/roles'
import { useGatewayStore } from '../../../core/realtime/store'

/** Whether the role of who is signed in lets them do this. Follows the role while the page is open. */
export const useStaffPermission = (permission: StaffPermission): boolean =>
  useGatewayStore((state) => hasStaffPermission(state.me?.staffRole, permission))
