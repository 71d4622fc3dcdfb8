export { BRAND_COLORS, BRAND_GRADIENTS, brandClearSpace, LOGO_SIZE } from '@kelva/brand'
export * from './art/Emblem'
export * from './art/Portrait'
export * from './art/Scene'
export { ownValue, useSvgId } from './art/svg'
export * from './breakpoints'
export { clickableProps } from './clickableProps'
export { clickableRowProps, INTERACTIVE_SELECTOR, isFromNestedControl } from './clickableRow'
export { ActionSheet, type ActionSheetProps } from './components/ActionSheet/ActionSheet'
export { ActionSheetRows } from './components/ActionSheet/ActionSheetRows'
export {
  ACTIVE_NOW_ICONS,
  ActiveNowCard,
  type ActiveNowCardProps,
  type ActiveNowKind,
} from './components/ActiveNowCard/ActiveNowCard'
export { ActivityCard, type ActivityCardProps } from './components/ActivityCard/ActivityCard'
export {
  Autocomplete,
  type AutocompleteItem,
  type AutocompleteKeyState,
  type AutocompleteProps,
  autocompleteOptionId,
  handleAutocompleteKeys,
} from './components/Autocomplete/Autocomplete'
export { Avatar, type AvatarProps, presenceBadgeSize } from './components/Avatar/Avatar'
export { AvatarStack, type AvatarStackProps } from './components/AvatarStack/AvatarStack'
export { Badge, type BadgeProps, type BadgeTone } from './components/Badge/Badge'
export { Banner, type BannerProps } from './components/Banner/Banner'
export { BottomNav, type BottomNavItem, type BottomNavProps } from './components/BottomNav/BottomNav'
export { Button, type ButtonProps, type ButtonVariant } from './components/Button/Button'
export { CallButton, type CallButtonProps } from './components/CallDock/CallButton'
export { CallDock, type CallDockProps } from './components/CallDock/CallDock'
export { CategoryHeader, type CategoryHeaderProps } from './components/CategoryHeader/CategoryHeader'
export {
  CHANNEL_ROW_ICONS,
  ChannelRow,
  type ChannelRowProps,
  type ChannelRowType,
} from './components/ChannelRow/ChannelRow'
export {
  DayDivider,
  type DayDividerProps,
  UnreadDivider,
  type UnreadDividerProps,
} from './components/ChatDividers/ChatDividers'
export { ChatScroller, type ChatScrollerHandle, type ChatScrollerProps } from './components/ChatScroller/ChatScroller'
export { Checkbox, type CheckboxProps } from './components/Checkbox/Checkbox'
export { Chip, type ChipProps } from './components/Chip/Chip'
export { CodeBlock, type CodeBlockProps } from './components/CodeBlock/CodeBlock'
export { CommandPalette, type CommandPaletteProps } from './components/CommandPalette/CommandPalette'
export {
  PALETTE_PREFIXES,
  type PaletteItem,
  type PalettePrefix,
  parsePaletteQuery,
} from './components/CommandPalette/sections'
export { CommunityCard, type CommunityCardProps } from './components/CommunityCard/CommunityCard'
export { CommunityHeader, type CommunityHeaderProps } from './components/CommunityHeader/CommunityHeader'
export { CommunityIcon, type CommunityIconProps } from './components/CommunityIcon/CommunityIcon'
export { applyFormat, type FormatKind } from './components/Composer/applyFormat'
export { Composer, type ComposerProps } from './components/Composer/Composer'
export type { ComposerAttachment } from './components/Composer/ComposerAttachments'
export type { ComposerLock, ComposerReply } from './components/Composer/ComposerParts'
export { pastedFiles } from './components/Composer/pastedFiles'
export { useCountdown } from './components/Composer/useCountdown'
export { ConfirmDialog, type ConfirmDialogProps } from './components/ConfirmDialog/ConfirmDialog'
export { ConnectionQuality, type ConnectionQualityProps } from './components/ConnectionQuality/ConnectionQuality'
export {
  type ConnectionItem,
  Connections,
  type ConnectionsProps,
  connectionIcon,
  useConnectionLabel,
} from './components/Connections/Connections'
export { ConversationCard, type ConversationCardProps } from './components/ConversationCard/ConversationCard'
export { Count, type CountProps } from './components/Count/Count'
export { CountIconButton, type CountIconButtonProps } from './components/CountIconButton/CountIconButton'
export { Cover, type CoverProps } from './components/Cover/Cover'
export { DropZone, type DropZoneProps } from './components/DropZone/DropZone'
export { EmojiPicker, type EmojiPickerProps, type EmojiPickerTab } from './components/EmojiPicker/EmojiPicker'
export {
  type EmojiCategory,
  type EmojiItem,
  emojiInTone,
  type PickedEmoji,
} from './components/EmojiPicker/emojiItems'
export { searchEmoji } from './components/EmojiPicker/emojiSearch'
export { EmptyState, type EmptyStateProps } from './components/EmptyState/EmptyState'
export { EventCard, type EventCardProps, type EventCardType } from './components/EventCard/EventCard'
export { eventCardWhen, eventCoverImage, eventDateBadge } from './components/EventCard/eventLook'
export { FeedRow, type FeedRowProps } from './components/FeedRow/FeedRow'
export { FileAttachment, type FileAttachmentProps } from './components/FileAttachment/FileAttachment'
export { ForumPostCard, type ForumPostCardProps } from './components/ForumPostCard/ForumPostCard'
export { Highlight, type HighlightProps, mergeRanges, type TextRange } from './components/Highlight/Highlight'
export { Icon, type IconProps, renderIconShape } from './components/Icon/Icon'
export { IconButton, type IconButtonProps } from './components/IconButton/IconButton'
export { fitImageBox, type ImageBox } from './components/ImageAttachment/fitImageBox'
export { ImageAttachment, type ImageAttachmentProps } from './components/ImageAttachment/ImageAttachment'
export { ImageGrid, type ImageGridItem } from './components/ImageGrid/ImageGrid'
export { Input, type InputProps } from './components/Input/Input'
export { JumpToPresent, type JumpToPresentProps } from './components/JumpToPresent/JumpToPresent'
export { Keycap, type KeycapProps } from './components/Keycap/Keycap'
export { LEVEL_FLOOR_DB, LevelMeter, type LevelMeterProps, levelPercent } from './components/LevelMeter/LevelMeter'
export { Lightbox, type LightboxItem, type LightboxProps } from './components/Lightbox/Lightbox'
export {
  ForeignLink,
  type GuardLink,
  LinkGuardProvider,
  type LinkProps,
  LinkProvider,
  type RenderLink,
  UiLink,
  useRenderLink,
} from './components/Link/Link'
export { LinkEmbed, type LinkEmbedProps } from './components/LinkEmbed/LinkEmbed'
export { AppIcon, type AppIconProps, BrandSymbol, type BrandSymbolProps } from './components/Logo/BrandSymbol'
export { Logo, type LogoProps, Wordmark, type WordmarkProps } from './components/Logo/Logo'
export {
  type MemberEntry,
  type MemberGroup,
  MemberList,
  type MemberListProps,
} from './components/MemberList/MemberList'
export { MemberActivityLine, MemberRow, type MemberRowProps, type PersonEvent } from './components/MemberList/MemberRow'
export { MentionChip, type MentionChipProps } from './components/MentionChip/MentionChip'
export {
  ContextMenu,
  type ContextMenuProps,
  isTouchPointer,
  LongPressMenu,
  RightClickMenu,
} from './components/Menu/ContextMenu'
export { ActionSheetMenu, DropdownMenu, type DropdownMenuProps } from './components/Menu/DropdownMenu'
export {
  cleanMenuEntries,
  isMenuGroup,
  isMenuItem,
  isMenuSeparator,
  type MenuEntry,
  type MenuHeading,
  type MenuItem,
  type MenuItems,
} from './components/Menu/entries'
export { Menu } from './components/Menu/Menu'
export { MenuItemContent } from './components/Menu/MenuItemContent'
export { MenuList, type MenuListProps } from './components/Menu/MenuList'
export { MergedChild, type TriggerProps } from './components/MergedChild/MergedChild'
export { Message, type MessageProps } from './components/Message/Message'
export { MessageActions, type MessageActionsProps } from './components/MessageActions/MessageActions'
export { Meter, type MeterProps, type MeterTone, meterFraction, meterTone } from './components/Meter/Meter'
export { MiniStream, type MiniStreamProps } from './components/MiniStream/MiniStream'
export { PIP_CORNERS, type PipCorner } from './components/MiniStream/placement'
export { Modal, type ModalProps } from './components/Modal/Modal'
export { NavRow, type NavRowProps } from './components/NavRow/NavRow'
export { NearRows, type NearRowsProps } from './components/NearRows/NearRows'
export { NotificationRow, type NotificationRowProps } from './components/NotificationRow/NotificationRow'
export { Poll, type PollOption, type PollProps } from './components/Poll/Poll'
export { Popover, type PopoverProps, ResponsivePopover } from './components/Popover/Popover'
export { PresenceDot, type PresenceDotProps, PresenceLabel, presenceGlyph } from './components/PresenceDot/PresenceDot'
export {
  type ProfileBadge,
  ProfileCard,
  type ProfileCardProps,
} from './components/ProfileCard/ProfileCard'
export { RadioGroup, type RadioGroupProps, type RadioOption } from './components/RadioGroup/RadioGroup'
export { RadioMark, type RadioMarkProps } from './components/RadioGroup/RadioMark'
export { RailContext, type RailContextValue } from './components/Rail/context'
export { Rail, type RailCall, type RailCommunityEntry, type RailProps } from './components/Rail/Rail'
export { RailFolder, type RailFolderProps, RailFolderTip } from './components/Rail/RailFolder'
export { RailCommunityTip, RailItem, type RailItemProps } from './components/Rail/RailItem'
export { moveItem, RAIL_DRAG_THRESHOLD } from './components/Rail/useRailReorder'
export {
  Reaction,
  ReactionBar,
  type ReactionBarProps,
  type ReactionItem,
  type ReactionProps,
  reactionWhoText,
} from './components/Reaction/Reaction'
export { ReplyReference, type ReplyReferenceProps } from './components/ReplyReference/ReplyReference'
export { RoleIcon } from './components/RoleIcon/RoleIcon'
export { SectionTitle, type SectionTitleProps } from './components/SectionTitle/SectionTitle'
export { Segmented, type SegmentedOption, type SegmentedProps } from './components/Segmented/Segmented'
export { SelectField, type SelectFieldProps } from './components/SelectField/SelectField'
export { Sheet, type SheetProps } from './components/Sheet/Sheet'
export { SheetPreview, type SheetPreviewProps } from './components/SheetPreview/SheetPreview'
export { Skeleton, type SkeletonProps } from './components/Skeleton/Skeleton'
export { Slider, type SliderProps } from './components/Slider/Slider'
export { Spinner, type SpinnerProps } from './components/Spinner/Spinner'
export { Split } from './components/Split/Split'
export { formatStreamElapsed, StageBar, type StageBarProps } from './components/StageBar/StageBar'
export { Switch, type SwitchProps } from './components/Switch/Switch'
export { SystemMessage, type SystemMessageProps } from './components/SystemMessage/SystemMessage'
export { type TabItem, Tabs, type TabsProps } from './components/Tabs/Tabs'
export { TextArea, type TextAreaProps } from './components/TextArea/TextArea'
export {
  type MotionPreference,
  ThemeProvider,
  type ThemeProviderProps,
  type ThemeState,
  useReducedMotion,
  useTheme,
} from './components/ThemeProvider/ThemeProvider'
export { TOAST_TONE_ICONS, Toast, type ToastProps, type ToastTone } from './components/Toast/Toast'
export { type ToastApi, type ToastOptions, ToastProvider, useToast } from './components/Toast/ToastProvider'
export { TokenInput, type TokenInputProps } from './components/TokenInput/TokenInput'
export { TOKEN_INPUT_TEXTS } from './components/TokenInput/tokens'
export { Tooltip, TooltipBubble, type TooltipProps } from './components/Tooltip/Tooltip'
export { TooltipCore, type TooltipCoreProps, TooltipProvider } from './components/Tooltip/TooltipCore'
export { createTooltipTiming, type TooltipTiming } from './components/Tooltip/timing'
export {
  TOPBAR_ACTION_ICONS,
  Topbar,
  type TopbarActionId,
  type TopbarContextValue,
  type TopbarProps,
  TopbarProvider,
  useTopbarContext,
} from './components/Topbar/Topbar'
export { TRI_STATE_VALUES, TriState, type TriStateProps, type TriStateValue } from './components/TriState/TriState'
export { TypingIndicator } from './components/TypingIndicator/TypingIndicator'
export { UserDock, type UserDockProps } from './components/UserDock/UserDock'
export { Verified, type VerifiedProps } from './components/Verified/Verified'
export {
  VOICE_USER_DRAG_TYPE,
  VoiceChannel,
  type VoiceChannelProps,
  type VoiceParticipantEntry,
} from './components/VoiceChannel/VoiceChannel'
export { VoiceConnected, type VoiceConnectedProps } from './components/VoiceConnected/VoiceConnected'
export { VoiceMessage, type VoiceMessageProps } from './components/VoiceMessage/VoiceMessage'
export { resampleLevels } from './components/VoiceMessage/waveform'
export { VoiceRecorder, type VoiceRecorderProps } from './components/VoiceRecorder/VoiceRecorder'
export { VoiceRoomCard, type VoiceRoomCardProps } from './components/VoiceRoomCard/VoiceRoomCard'
export { VoiceTile, type VoiceTileProps } from './components/VoiceTile/VoiceTile'
export { isComposing } from './composing'
export { useEarlyKeys } from './earlyKeys'
export { closeFrontLayer, hasFrontLayer, onLayerOpen, useClosedByBack } from './frontLayer'
export * from './gestures'
export { findIcon, ICON_NAMES, ICON_PATHS, type IconName, type IconShape } from './icons'
export { hashString, hueRotationFor } from './identityTint'
export { joinClassNames } from './joinClassNames'
export {
  formatBytes,
  formatCalendarTime,
  formatDayLabel,
  formatDuration,
  formatLongDateTime,
  formatTimeOfDay,
  type HourCycle,
  renderTemplate,
  setHourCycle,
} from './kitFormat'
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
export { useMediaQuery } from './mediaQuery'
export {
  isLayerPending,
  preloadOverlayKit,
  usedKeyboardLast,
  useLayerKit,
  useOpenState,
  usePendingDismiss,
  useStickyTrue,
  warmOverlayKit,
} from './overlayKit'
export { claimFocus } from './overlays/focusReturn'
export type { LayerAlign, LayerAnchor, LayerSide, PopoverLayerProps } from './overlays/PopoverLayer'
export { isOwnEvent } from './ownEvent'
export { useWidthChange } from './useWidthChange'
export { webLink } from './webLink'
