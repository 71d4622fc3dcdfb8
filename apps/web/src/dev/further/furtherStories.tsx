import type { GalleryStory } from '../story'
import { ActionSheetStory } from './ActionSheetStory'
import { ComposerMenuStory } from './ComposerMenuStory'
import { CountIconButtonStory } from './CountIconButtonStory'
import { DropZoneStory } from './DropZoneStory'
import { ForumPostCardStory } from './ForumPostCardStory'
import { ImageCropperStory } from './ImageCropperStory'
import { MeterStory } from './MeterStory'
import { NotificationRowStory } from './NotificationRowStory'
import { SheetStory } from './SheetStory'
import { TokenInputStory } from './TokenInputStory'
import { TriStateStory } from './TriStateStory'
import { VoiceRecorderStory } from './VoiceRecorderStory'

export const PERMISSION_STORIES: readonly GalleryStory[] = [
  { id: 'TriStateToggle', group: 'Forms', title: 'Üç durumlu izin', render: () => <TriStateStory /> },
]

export const CROPPER_STORIES: readonly GalleryStory[] = [
  {
    id: 'ImageCropper',
    group: 'Forms',
    title: 'Image crop (avatar)',
    render: () => <ImageCropperStory aspect={1} shape="round" frameWidth={240} />,
  },
  {
    id: 'ImageCropperBanner',
    group: 'Forms',
    title: 'Image crop (banner 5:2)',
    render: () => <ImageCropperStory aspect={2.5} shape="rect" frameWidth={400} />,
  },
]

export const FORUM_STORIES: readonly GalleryStory[] = [
  { id: 'ForumPostCard', group: 'Cards', title: 'ForumPostCard', render: () => <ForumPostCardStory /> },
  { id: 'Highlight', group: 'Chat', title: 'Highlight · arama eşleşmesi', render: () => null },
  { id: 'VoiceRecorder', group: 'Chat', title: 'VoiceRecorder', render: () => <VoiceRecorderStory /> },
  { id: 'ComposerMenu', group: 'Chat', title: 'Composer · + menüsü ve ses', render: () => <ComposerMenuStory /> },
]

export const NOTIFICATION_STORIES: readonly GalleryStory[] = [
  {
    id: 'NotificationRow',
    group: 'Cards',
    title: 'Notification row',
    surface: 'panel',
    render: () => <NotificationRowStory />,
  },
  {
    id: 'CountIconButton',
    group: 'Actions',
    title: 'Icon button with count',
    render: () => <CountIconButtonStory />,
  },
]

export const SHEET_STORIES: readonly GalleryStory[] = [
  { id: 'Sheet', group: 'Feedback', title: 'Sheet (alt sayfa, çekmece)', render: () => <SheetStory /> },
  {
    id: 'ActionSheet',
    group: 'Feedback',
    title: 'ActionSheet (uzun basma menüsü)',
    render: () => <ActionSheetStory />,
  },
  { id: 'BottomNav', group: 'Navigation', title: 'BottomNav (≤ 480 px)', surface: 'base', render: () => null },
]

export const METER_STORIES: readonly GalleryStory[] = [
  { id: 'Meter', group: 'Feedback', title: 'Meter', render: () => <MeterStory /> },
  { id: 'DropZone', group: 'Forms', title: 'DropZone', render: () => <DropZoneStory /> },
]

export const TOKEN_STORIES: readonly GalleryStory[] = [
  { id: 'TokenInput', group: 'Forms', title: 'TokenInput', render: () => <TokenInputStory /> },
]
