export { type CommunityDraftForm, useCommunityDraftForm, usePatchCommunity } from './communityForm'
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
export {
  DebouncedSlider,
  type DebouncedSliderProps,
  SettingsLoader,
  SettingsRowsSkeleton,
  SwitchRow,
  type SwitchRowProps,
} from './preferences'
