/**
 * Accepts the crop settings so that callers are type-checked, but reads none of them and draws
 * nothing.
 */
export function ImageCropperStory(_props: { aspect: number; shape: 'round' | 'rect'; frameWidth: number }) {
  return null
}
