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
