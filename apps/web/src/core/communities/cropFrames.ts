/** How pictures of communities are cut, by the purpose of their upload; the largest width is in pixels. */
export const CROP_FRAMES = {
  icon: { aspect: 1, maxOutput: 512 },
  banner: { aspect: 16 / 9, maxOutput: 1920 },
} as const
