/*
 * Lists the gallery stories for the sheet, the action sheet and the bottom navigation. The first
 * two hand over to components in this folder, while the navigation is drawn directly from a fixed
 * list of tabs.
 */
import { Avatar, BottomNav, type BottomNavItem } from '@kelva/ui'
import { SAMPLE_ME } from '../sample/people'
import type { GalleryStory } from '../story'
import { ActionSheetStory } from './ActionSheetStory'
import { SheetStory } from './SheetStory'

/**
 * Where a tab has a count, its ariaLabel repeats the number in words for screen readers, so change
 * both together: 3 for the messages, 12 for the notifications. The active tab is fixed here, so
 * following a link does not move the mark.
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

/** Phones have these instead of menus, panels and the rail. */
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
    // Needs no component of its own, since the tabs are constant and nothing is remembered between
    // renders.
    render: () => <BottomNav preview label="Ana gezinme" items={TABS} />,
  },
]
