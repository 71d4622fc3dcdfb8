import { expect, test, vi } from 'vitest'
import { drawCountBadge, setFaviconBadge } from './pageIcon'

test.each([
  [0, []],
  [5, ['5', '700 26px Geist, system-ui, sans-serif']],
  [42, ['42', '700 20px Geist, system-ui, sans-serif']],
  [120, ['99+', '700 15px Geist, system-ui, sans-serif']],
])('%i unread read %j on the icon', (count, drawn) => {
  const texts: string[] = []
  const context = {
    font: '',
    fillText: (text: string) => texts.push(text, context.font),
    ...Object.fromEntries(
      ['clearRect', 'drawImage', 'beginPath', 'arc', 'fill', 'stroke'].map((name) => [name, () => {}]),
    ),
  }
  drawCountBadge(context as unknown as CanvasRenderingContext2D, null, count)
  expect(texts).toEqual(drawn)
})

test('the last count asked for wins, however late the icon under it comes', async () => {
  document.head.innerHTML =
    '<link rel="icon" type="image/svg+xml" href="/icon.svg"><link rel="alternate icon" href="/icon.ico">'
  const icon = document.querySelector('link')!
  const images: { onload?: () => void }[] = []
  vi.stubGlobal(
    'Image',
    class {
      constructor() {
        images.push(this)
      }
    },
  )
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(new Proxy({}, { get: () => () => {} }) as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('data:badge')

  const late = setFaviconBadge(3)
  await setFaviconBadge(0)
  images[0]?.onload?.()
  await late
  expect([icon.type, icon.getAttribute('href')]).toEqual(['image/svg+xml', '/icon.svg'])
  await setFaviconBadge(4)
  expect([icon.type, icon.getAttribute('href')]).toEqual(['image/png', 'data:badge'])
  // A browser that has the choice shows the other one.
  expect(document.querySelectorAll('link')).toHaveLength(1)
  await setFaviconBadge(0)
  expect(icon.getAttribute('href')).toBe('/icon.svg')
})
