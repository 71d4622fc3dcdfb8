import type { StaffRole } from '@kelva/contract/staff/roles'
import { useGatewayStore } from '../../../core/realtime/store'

/** Whose overview it is; without a role, that of whoever may do least. */
export const useStaffRole = (): StaffRole => useGatewayStore((state) => state.me?.staffRole ?? 'ANALYST')
