/** The building blocks for the sections of the console. */
export { addOnce } from './addOnce'
export { CopyableCode } from './CopyableCode'
export { ChangedMeanwhileError, useStaffErrorText } from './errorText'
export {
  FIRST_DAY,
  formatStaffBytes,
  formatStaffDate,
  formatStaffDateTime,
  formatStaffNumber,
  MISSING,
} from './formats'
export { holdSaving } from './holdSaving'
export { LastingDialogs, useLastingDialog } from './lastingDialog'
export { fromLeaves, type Leaves, toLeaves } from './leaves'
export { mailLink } from './mailLink'
export { changedToo, listMerges, overNewest } from './overNewest'
export {
  STAFF_TITLE_ID,
  StaffFactList,
  StaffPersonChip,
  StaffRoleBadge,
  StaffSectionHeader,
  StaffTile,
  staffRoleName,
  UserStateBadge,
} from './parts'
export { invalidateStaffQueries, type PagedRead, readStaffPage, staffQueryKeys, useStaffPages } from './queries'
export { ReasonConfirmDialog, type ReasonConfirmDialogProps } from './ReasonConfirmDialog'
export { StaffBlock } from './StaffBlock'
export { StaffCodeField } from './StaffCodeField'
export { StaffData, StaffList } from './StaffList'
export { OptionalNumberField, StaffNumberField, type StaffNumberFieldProps } from './StaffNumberField'
export { StaffPanel } from './StaffPanel'
export { type StaffColumn, StaffTable } from './StaffTable'
export { newestOf, type SaveRecord, saveRecord } from './savedRecord'
export { SudoCancelledError, SudoProvider, useSudo } from './sudo'
export { useStaffI18n } from './texts'
export { TrendChart, type TrendChartProps } from './trend/TrendChart'
export { byteTicks, niceTicks, type TrendPoint } from './trend/trendGeometry'
export { typedNumber, withoutGroups } from './typedNumber'
export { useAddressFilter } from './useAddressFilter'
export { useStaffAction } from './useStaffAction'
export { useStaffPermission } from './useStaffPermission'
export { useFailureText, useStaffSubmission } from './useStaffSubmission'
export { isHeld, useStaffWrite } from './useStaffWrite'
