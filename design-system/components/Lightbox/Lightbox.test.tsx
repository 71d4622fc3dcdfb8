/*
 * Drives the lightbox through keys, clicks and pointer events and reads the outcome from the page.
 * The viewer's code is loaded once up front, and a small wrapper holds the index so that paging
 * really changes the item. The last cases check the size calculation of image tiles on its own.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { beforeAll, expect, test, vi } from 'vitest'
import { fitImageBox } from '../ImageAttachment/fitImageBox'
import { Lightbox, type LightboxItem } from './Lightbox'

/**
 * The image's two addresses differ, so the link test can tell which one is used.
 */
const items: LightboxItem[] = [
  { id: '1', kind: 'image', src: '/a-small.png', original: '/a.png', filename: 'a.png', width: 40, height: 30 },
  { id: '2', kind: 'video', src: '/b.mp4', filename: 'b.mp4' },
]
const onOpenChange = vi.fn()

// Loaded on demand; a busy machine takes longer for it than a query waits.
beforeAll(() => import('./LightboxViewer').then(() => {}))

/**
 * Stays open even after a request to close, so only the callback shows that one was made.
 */
function Viewer({ shown }: { shown: LightboxItem[] }) {
  const [index, setIndex] = useState(0)
  return <Lightbox inline open items={shown} index={index} onIndexChange={setIndex} onOpenChange={onOpenChange} />
}
/**
 * Looked up anew on each call, since paging may replace the element.
 */
const media = () => document.querySelector<HTMLElement>('.qv-lightbox-media')!
const stage = () => document.querySelector<HTMLElement>('.qv-lightbox-stage')!

test('pages around, and zooms images only', async () => {
  render(<Viewer shown={items} />)
  const viewer = await screen.findByRole('group', { name: 'Medya görüntüleyici' })
  expect(screen.getByRole('link', { name: 'Orijinali aç' }).getAttribute('href')).toBe('/a.png')
  fireEvent.keyDown(viewer, { key: '+' })
  fireEvent.keyDown(viewer, { key: '+' })
  fireEvent.keyDown(viewer, { key: '+' })
  expect(media().style.transform).toContain('scale(3)')
  // While zoomed in, a click beside the image must not close the viewer.
  fireEvent.click(stage())
  expect(onOpenChange).not.toHaveBeenCalled()
  // Going left from the first item wraps to the last.
  fireEvent.keyDown(viewer, { key: 'ArrowLeft' })
  expect(viewer.textContent).toContain('2 / 2')
  expect(screen.queryByRole('button', { name: 'Yakınlaştır' })).toBeNull()
  fireEvent.keyDown(viewer, { key: 'ArrowRight' })
  // The zoom of 3 is gone after paging, so the next stage click closes.
  expect(media().style.transform).toContain('scale(1)')
  fireEvent.click(stage())
  expect(onOpenChange).toHaveBeenCalledExactlyOnceWith(false)
})

test('a press zooms, a drag pans', async () => {
  render(<Viewer shown={items.slice(0, 1)} />)
  await screen.findByRole('group', { name: 'Medya görüntüleyici' })
  expect(screen.queryByRole('button', { name: 'Sonraki' })).toBeNull()
  const press = (event: 'pointerDown' | 'pointerMove' | 'pointerUp', clientX: number) =>
    fireEvent[event](media(), { clientX, clientY: 0, button: 0, buttons: event === 'pointerUp' ? 0 : 1, pointerId: 1 })
  // Provided here so that the drag does not depend on the test DOM supporting pointer capture.
  media().setPointerCapture = vi.fn()
  press('pointerDown', 0)
  press('pointerUp', 0)
  press('pointerDown', 10)
  press('pointerMove', 30)
  press('pointerUp', 30)
  // The still press zoomed to 2; moving from 10 to 30 then panned by 20 without counting as
  // another press.
  expect(media().style.transform).toBe('translate(20px, 0px) scale(2)')
  press('pointerDown', 10)
  press('pointerUp', 10)
  expect(media().style.transform).toBe('translate(0px, 0px) scale(1)')
})

// For 100 × 4000 the height limit allows only 360 × 0.025 = 9, which is raised to the minimum of
// 80. Without a height there is no aspect, and without a width the full 420 is used.
test.each([
  [4000, 100, { width: 420, aspect: 40 }],
  [100, 4000, { width: 80, aspect: 0.025 }],
  [1000, 1000, { width: 360, aspect: 1 }],
  [200, null, { width: 200 }],
  [null, 50, { width: 420 }],
])('an image of %s × %s fits its tile', (width, height, expected) => {
  expect(fitImageBox(width, height, 420, 360)).toEqual(expected)
})
