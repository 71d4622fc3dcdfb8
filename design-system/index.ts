export {
  formatUiText,
  initialsOf,
  loadUiEnglish,
  type UiLocale,
  UiLocaleProvider,
  type UiText,
  type UiTextValues,
  useUiLocale,
  useUiText,
} from './locale'
export * from './art/Emblem'
export * from './art/Portrait'
export * from './art/Scene'
export { ownValue, useSvgId } from './art/svg'
export * from './breakpoints'
export * from './gestures'
export { Icon, type IconProps, renderIconShape } from './components/Icon/Icon'
export { findIcon, ICON_NAMES, ICON_PATHS, type IconName, type IconShape } from './icons'
export { Badge, type BadgeProps, type BadgeTone } from './components/Badge/Badge'
export { Banner, type BannerProps } from './components/Banner/Banner'
export { Button, type ButtonProps, type ButtonVariant } from './components/Button/Button'
export { Chip, type ChipProps } from './components/Chip/Chip'
export { Count, type CountProps } from './components/Count/Count'
export { IconButton, type IconButtonProps } from './components/IconButton/IconButton'
export { Keycap, type KeycapProps } from './components/Keycap/Keycap'
export { Skeleton, type SkeletonProps } from './components/Skeleton/Skeleton'
export { Spinner, type SpinnerProps } from './components/Spinner/Spinner'
export { Split } from './components/Split/Split'
export { Verified, type VerifiedProps } from './components/Verified/Verified'
export { joinClassNames } from './joinClassNames'
export { Checkbox, type CheckboxProps } from './components/Checkbox/Checkbox'
export { DropZone, type DropZoneProps } from './components/DropZone/DropZone'
export { Highlight, type HighlightProps, mergeRanges, type TextRange } from './components/Highlight/Highlight'
export { Input, type InputProps } from './components/Input/Input'
export { Meter, type MeterProps, type MeterTone, meterFraction, meterTone } from './components/Meter/Meter'
export { RadioGroup, type RadioGroupProps, type RadioOption } from './components/RadioGroup/RadioGroup'
export { RadioMark, type RadioMarkProps } from './components/RadioGroup/RadioMark'
export { Segmented, type SegmentedOption, type SegmentedProps } from './components/Segmented/Segmented'
export { SelectField, type SelectFieldProps } from './components/SelectField/SelectField'
export { Slider, type SliderProps } from './components/Slider/Slider'
export { Switch, type SwitchProps } from './components/Switch/Switch'
export { type TabItem, Tabs, type TabsProps } from './components/Tabs/Tabs'
export { TextArea, type TextAreaProps } from './components/TextArea/TextArea'
export { TokenInput, type TokenInputProps } from './components/TokenInput/TokenInput'
export { TOKEN_INPUT_TEXTS } from './components/TokenInput/tokens'
export { TRI_STATE_VALUES, TriState, type TriStateProps, type TriStateValue } from './components/TriState/TriState'
