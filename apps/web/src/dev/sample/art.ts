import type { ImageRef } from '@kelva/ui/views'

/** A picture that the kit draws, in place of an uploaded one. */
export const art = (kind: string): ImageRef => ({ src: null, art: kind })
