/*
 * Checks that pictureSize swaps width and height for JPEG photos whose EXIF data says they are
 * turned, in either byte order, and leaves them alone otherwise.
 */
import { expect, test } from 'vitest'
import { pictureSize } from './attachments'

/**
 * The frame stores height 0x0bd0 (3024) before width 0x0fc0 (4032).
 */
const photo = (exif: string) =>
  Buffer.from(
    `ffd8 ffe1${(exif.length / 2 + 2).toString(16).padStart(4, '0')}${exif} ffc0001108 0bd0 0fc0 03`.replaceAll(
      ' ',
      '',
    ),
    'hex',
  )

test.each([
  ['held upright', '4578696600004d4d002a0000000800010112000300000001000600000000', { width: 3024, height: 4032 }],
  [
    'held upright, by another maker',
    '45786966000049492a00080000000100120103000100000006000000',
    { width: 3024, height: 4032 },
  ],
  ['held sideways', '4578696600004d4d002a0000000800010112000300000001000100000000', { width: 4032, height: 3024 }],
])('a photo of a phone %s has the size in which it is shown', (_, exif, size) => {
  expect(pictureSize(photo(exif))).toEqual(size)
})
