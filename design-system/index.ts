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
export { joinClassNames } from './joinClassNames'
