/*
 * Collects gallery entries for form controls, and for the meter, in four exported lists. An entry
 * holds a render function rather than a finished element, so importing a list draws nothing and
 * the story component is created when render runs. The id identifies the entry, while group and
 * title are what the gallery shows.
 */
import type { GalleryStory } from '../story'
import { DropZoneStory } from './DropZoneStory'
import { ImageCropperStory } from './ImageCropperStory'
import { MeterStory } from './MeterStory'
import { TokenInputStory } from './TokenInputStory'
import { TriStateStory } from './TriStateStory'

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
    // The 5:2 of the title is 5 / 2 = 2.5, so a frame 400 wide comes to 160 in height.
    render: () => <ImageCropperStory aspect={2.5} shape="rect" frameWidth={400} />,
  },
]

export const METER_STORIES: readonly GalleryStory[] = [
  { id: 'Meter', group: 'Feedback', title: 'Meter', render: () => <MeterStory /> },
  { id: 'DropZone', group: 'Forms', title: 'DropZone', render: () => <DropZoneStory /> },
]

export const TOKEN_STORIES: readonly GalleryStory[] = [
  { id: 'TokenInput', group: 'Forms', title: 'TokenInput', render: () => <TokenInputStory /> },
]
