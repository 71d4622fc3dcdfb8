import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PushToTalkController } from './PushToTalkController'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function setUp(keys: string[]) {
  const onChange = vi.fn<(isTalking: boolean) => void>()
  const controller = new PushToTalkController({ keys: () => keys, releaseDelayMs: () => 200, onChange })
  const detach = controller.attach()
  const key = (
    type: 'keydown' | 'keyup',
    code: string,
    init: KeyboardEventInit = {},
    target: Element = document.body,
  ) => target.dispatchEvent(new KeyboardEvent(type, { code, bubbles: true, ...init }))
  return { controller, detach, key, heard: () => onChange.mock.calls.flat() }
}

test('the microphone follows the key, and closes a little later', () => {
  const { key, heard, detach } = setUp(['V'])
  key('keydown', 'KeyV')
  key('keydown', 'KeyV', { repeat: true })
  key('keyup', 'KeyV')
  vi.advanceTimersByTime(199)
  key('keydown', 'KeyV')
  vi.advanceTimersByTime(1000)
  expect(heard()).toEqual([true])
  key('keyup', 'KeyV')
  vi.advanceTimersByTime(200)
  expect(heard()).toEqual([true, false])
  detach()
  key('keydown', 'KeyV')
  expect(heard()).toEqual([true, false])
})

test.each([
  [['V'], 'KeyV', {}, false],
  [['Space'], 'Space', {}, false],
  [['Num5'], 'Numpad5', {}, false],
  [['F5'], 'F5', {}, true],
  [['Ctrl', 'V'], 'KeyV', { ctrlKey: true }, true],
] as const)('typing with the binding %s', (keys, code, init, talks) => {
  const { key, heard, detach } = setUp([...keys])
  const field = document.body.appendChild(document.createElement('textarea'))
  key('keydown', code, init, field)
  field.remove()
  expect(heard()).toEqual(talks ? [true] : [])
  detach()
})

test.each([
  ['the space bar presses no button', ['Space'], 'Space', {}, '<button>', false],
  ['a volume may have been changed just before', ['Space'], 'Space', {}, '<input type="range">', false],
  ['F5 does not load the page again', ['F5'], 'F5', {}, '<textarea>', false],
  ['with a further modifier it is another key', ['R'], 'KeyR', { ctrlKey: true }, '<button>', true],
  ['a capital letter is still written', ['Shift', 'A'], 'KeyA', { shiftKey: true }, '<textarea>', true],
] as const)('while it talks, %s', (_, keys, code, init, on, isLeftToBrowser) => {
  const { key, heard, detach } = setUp([...keys])
  document.body.innerHTML = on
  const target = document.body.firstElementChild!
  expect(key('keydown', code, { cancelable: true, ...init }, target)).toBe(isLeftToBrowser)
  expect(heard()).toEqual([true])
  target.remove()
  detach()
})

test('a key that is held while another one is chosen, here or on another device, still closes the microphone', () => {
  const keys = ['F8']
  const { key, heard, detach } = setUp(keys)
  key('keydown', 'F8')
  keys[0] = 'F9'
  key('keyup', 'F8')
  vi.advanceTimersByTime(200)
  expect(heard()).toEqual([true, false])
  detach()
})

test('leaving the window ends it at once, unless the host still sees the key', () => {
  const { controller, key, heard, detach } = setUp(['Ctrl', 'V'])
  key('keydown', 'KeyV', { ctrlKey: true, shiftKey: true })
  key('keyup', 'ControlLeft')
  expect(heard()).toEqual([true])
  window.dispatchEvent(new Event('blur'))
  expect(heard()).toEqual([true, false])

  controller.pressExternal()
  window.dispatchEvent(new Event('blur'))
  expect(heard()).toEqual([true, false, true])
  controller.releaseExternal()
  vi.advanceTimersByTime(200)
  expect(heard()).toEqual([true, false, true, false])
  controller.pressExternal()
  controller.releaseExternal()
  detach()
  expect(heard().at(-1)).toBe(false)
})

test('a key release that a Mac missed does not leave the microphone open, and a held key keeps working', () => {
  const { key, heard, detach } = setUp(['F8'])
  key('keydown', 'F8')
  key('keydown', 'MetaLeft', { key: 'Meta' })
  key('keyup', 'MetaLeft', { key: 'Meta' })
  key('keydown', 'F8', { repeat: true })
  vi.advanceTimersByTime(1000)
  expect(heard()).toEqual([true])
  key('keydown', 'MetaLeft', { key: 'Meta' })
  key('keyup', 'MetaLeft', { key: 'Meta' })
  vi.advanceTimersByTime(200)
  expect(heard()).toEqual([true, false])
  detach()
})

test('the side buttons of the mouse work, its other buttons do not', () => {
  const { heard, detach } = setUp(['Mouse4'])
  const click = (type: string, button: number) =>
    document.body.dispatchEvent(new MouseEvent(type, { button, bubbles: true }))
  click('mousedown', 0)
  click('mousedown', 3)
  click('mouseup', 3)
  vi.advanceTimersByTime(200)
  expect(heard()).toEqual([true, false])
  detach()
})
