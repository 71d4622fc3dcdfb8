export { ColorSwatches, type ColorSwatchesProps, isSwatch } from './ColorSwatches'
export { type CommunityDraftForm, useCommunityDraftForm, usePatchCommunity } from './communityForm'
export { RelativeTime, useDateText } from './dates'
export { type Draft, mergeBits, mergeLists, mergeMasks, useDraft } from './draft'
export {
  LoadErrorCallout,
  LoadedData,
  SettingRow,
  type SettingRowProps,
  SettingsBlock,
  type SettingsBlockProps,
  SettingsSectionLink,
  SettingsSkeleton,
} from './layout'
export { NumberField, type NumberFieldProps } from './NumberField'
export {
  DebouncedSlider,
  type DebouncedSliderProps,
  SettingsLoader,
  SettingsRowsSkeleton,
  SwitchRow,
  type SwitchRowProps,
} from './preferences'
export { SelectCheckbox, type SelectCheckboxProps } from './SelectCheckbox'
export { useCommunitySettingsI18n } from './texts'
export { UnsavedBar, type UnsavedBarProps } from './UnsavedBar'
export {
  blockIfDirty,
  holdEscape,
  nudgeUnsaved,
  releaseEscape,
  settingsEscapeLock,
  useDirtyFlag,
  useDirtyStore,
  useLeaveGuard,
} from './unsaved'
