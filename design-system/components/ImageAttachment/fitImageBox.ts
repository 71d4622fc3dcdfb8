const MIN_WIDTH = 80

export interface ImageBox {
  width: number
  /** Width by height, when both are known. */
  aspect?: number
}

/** The size of an image's tile: within the box, in the image's shape, but never too narrow to press. */
export function fitImageBox(
  width: number | null | undefined,
  height: number | null | undefined,
  maxWidth: number,
  maxHeight: number,
): ImageBox {
  if (!width) return { width: maxWidth }
  if (!height) return { width: Math.min(width, maxWidth) }
  const aspect = width / height
  return { width: Math.max(MIN_WIDTH, Math.min(width, maxWidth, Math.round(maxHeight * aspect))), aspect }
}
