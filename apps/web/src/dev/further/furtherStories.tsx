/*
 * Gathers gallery entries from several groups into exported lists, split by theme rather than by
 * the group an entry is shown under: one list can mix Cards with Chat, or Feedback with
 * Navigation. Most entries hand over to a story component from this folder, while Highlight and
 * BottomNav are drawn right here from the kit with the constants at the top. Rendering is deferred
 * through the render functions, so importing the lists creates no story.
 */
import { Avatar, BottomNav, type BottomNavItem, Highlight, type TextRange } from '@kelva/ui'
import { SAMPLE_ME } from '../sample/people'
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

const FOUND_TEXT = 'Bahar Turnuvası kayıtları açıldı — turnuva 3 hafta sürecek.'
const FOUND_RANGES: readonly TextRange[] = [
  [6, 16],
  [41, 48],
]

/**
 * Covers the kinds of mark a tab can carry: the active tab, a bare dot, a count and an avatar in
 * place of the plain icon. A tab with a count repeats the number in its ariaLabel, so the two have
 * to change together: count 3 goes with "Mesajlar, 3 okunmamış". The hrefs are bare fragments, so
 * they name no real page.
 */
const TABS: readonly BottomNavItem[] = [
  { id: 'home', label: 'Ana Sayfa', icon: 'home', href: '#home', active: true },
  { id: 'communities', label: 'Topluluklar', icon: 'communities', href: '#communities', dot: true },
  {
    id: 'messages',
    label: 'Mesajlar',
    icon: 'messages',
    href: '#messages',
    count: 3,
    ariaLabel: 'Mesajlar, 3 okunmamış',
  },
  {
    id: 'notifications',
    label: 'Bildirimler',
    icon: 'bell',
    href: '#notifications',
    count: 12,
    ariaLabel: 'Bildirimler, 12 okunmamış',
  },
  {
    id: 'profile',
    label: 'Profil',
    icon: 'profile',
    href: '#profile',
    avatar: <Avatar person={SAMPLE_ME} size={24} decorative />,
  },
]

export const PERMISSION_STORIES: readonly GalleryStory[] = [
  { id: 'TriStateToggle', group: 'Forms', title: 'Üç durumlu izin', render: () => <TriStateStory /> },
]

/**
 * Both entries use the same component with different settings, so they need separate ids to be
 * told apart in the gallery.
 */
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
    // The aspect is width over height: 400 / 2.5 = 160, against 240 / 1 = 240 for the avatar
    // above.
    render: () => <ImageCropperStory aspect={2.5} shape="rect" frameWidth={400} />,
  },
]

export const FORUM_STORIES: readonly GalleryStory[] = [
  { id: 'ForumPostCard', group: 'Cards', title: 'ForumPostCard', render: () => <ForumPostCardStory /> },
  {
    id: 'Highlight',
    group: 'Chat',
    title: 'Highlight · arama eşleşmesi',
    // Highlight is given plain text and ranges, so the paragraph around it supplies the padding
    // and the body text style.
    render: () => (
      <p className="story-pad qv-t-body">
        <Highlight text={FOUND_TEXT} ranges={FOUND_RANGES} />
      </p>
    ),
  },
  { id: 'VoiceRecorder', group: 'Chat', title: 'VoiceRecorder', render: () => <VoiceRecorderStory /> },
  { id: 'ComposerMenu', group: 'Chat', title: 'Composer · + menüsü ve ses', render: () => <ComposerMenuStory /> },
]

/**
 * The row asks for the panel surface, while the button leaves the surface out and takes whatever
 * the gallery uses by default.
 */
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
  {
    id: 'BottomNav',
    group: 'Navigation',
    title: 'BottomNav (≤ 480 px)',
    surface: 'base',
    // The preview flag is set for the gallery alone. TABS lives outside of the render function, so
    // the same array and avatar element are passed on each draw.
    render: () => <BottomNav preview label="Ana gezinme" items={TABS} />,
  },
]

export const METER_STORIES: readonly GalleryStory[] = [
  { id: 'Meter', group: 'Feedback', title: 'Meter', render: () => <MeterStory /> },
  { id: 'DropZone', group: 'Forms', title: 'DropZone', render: () => <DropZoneStory /> },
]

export const TOKEN_STORIES: readonly GalleryStory[] = [
  { id: 'TokenInput', group: 'Forms', title: 'TokenInput', render: () => <TokenInputStory /> },
]
