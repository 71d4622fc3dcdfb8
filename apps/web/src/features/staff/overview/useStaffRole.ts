import type { StaffRole } from '@kelva/contract/staff/roles'
import { useGatewayStore } from '../../../core/realtime/store'

/** The viewer's role; without one, the role with the fewest rights. */
export const useStaffRole = (): StaffRole => useGatewayStore((state) => state.me?.staffRole ?? 'ANALYST')
