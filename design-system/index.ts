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
export * from './classNames'
export * from './gestures'
