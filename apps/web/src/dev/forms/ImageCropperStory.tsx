/*
 * Runs the cropper of the profile feature on a sample image and prints the crop it reports as "x,
 * y · width×height". The props set the frame, so one component can serve both avatar and banner
 * stories.
 */
import { useState } from 'react'
import { ImageCropper } from '../../features/profiles'
import { SAMPLE_CROP_IMAGE } from '../sample/media'

interface ImageCropperStoryProps {
  aspect: number
  shape: 'round' | 'rect'
  frameWidth: number
}

export function ImageCropperStory({ aspect, shape, frameWidth }: ImageCropperStoryProps) {
  // Keeps its placeholder until the cropper first calls `onChange`.
  const [crop, setCrop] = useState('…')
  return (
    // "safe" keeps the beginning of a frame that is wider than the page within reach.
    <div className="qv-stage col" style={{ gap: 8, alignItems: 'safe center' }}>
      <ImageCropper
        src={SAMPLE_CROP_IMAGE}
        aspect={aspect}
        shape={shape}
        frameWidth={frameWidth}
        label={shape === 'round' ? 'Avatarı konumlandır' : 'Afişi konumlandır'}
        onChange={({ x, y, width, height }) => setCrop(`${x}, ${y} · ${width}×${height}`)}
      />
      <code className="qv-t-caption qv-t-mono">{crop}</code>
    </div>
  )
}
