import { hasStaffPermission, type StaffPermission } from '@kelva/contract/staff/roles'
import { useGatewayStore } from '../../../core/realtime/store'

/** Whether the signed-in user's role has this permission. Follows the role while the page is open. */
export const useStaffPermission = (permission: StaffPermission): boolean =>
  useGatewayStore((state) => hasStaffPermission(state.me?.staffRole, permission))
