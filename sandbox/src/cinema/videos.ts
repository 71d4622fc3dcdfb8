/** The video site's data about a video: the platform cannot request it and makes something up. */
import { createHash } from 'node:crypto'

const TITLES = [
  'Deniz Feneri',
  'Son Vapur',
  'Kar Yağarken',
  'Uzaktaki Yıldız',
  'Bir Pazar Sabahı',
  'Çatıdaki Kedi',
  'Gece Treni',
  'Kayıp Plak',
]

/** The same video always has the same title and length. */
export function videoOf(videoId: string) {
  const [title = 0, minutes = 0, seconds = 0] = createHash('sha256').update(videoId).digest()
  return {
    title: TITLES[title % TITLES.length] ?? videoId,
    durationMs: ((8 + (minutes % 100)) * 60 + (seconds % 60)) * 1000,
  }
}
