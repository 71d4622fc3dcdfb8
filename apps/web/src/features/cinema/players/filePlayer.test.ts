import { expect, test, vi } from 'vitest'
import { FilePlayer } from './filePlayer'

const settled = () => new Promise((resolve) => setTimeout(resolve))

/** The player with a video element whose answers the test chooses. */
function setUp() {
  const host = document.createElement('div')
  const blocked: boolean[] = []
  const errors: string[] = []
  const player = new FilePlayer(
    'blob:film',
    { onBlocked: (isBlocked) => blocked.push(isBlocked), onError: (code) => errors.push(code) },
    'Film',
  )
  player.mount(host)
  const video = host.firstElementChild as HTMLVideoElement
  const play = vi.spyOn(video, 'play')
  const become = (state: Partial<Record<keyof HTMLVideoElement, unknown>>) => {
    for (const [name, value] of Object.entries(state)) Object.defineProperty(video, name, { value, configurable: true })
  }
  become({ paused: true, ended: false, readyState: 4, currentTime: 0 })
  return { host, player, video, play, become, blocked, errors }
}

test('a start that the browser refuses is reported once, and cleared when one succeeds', async () => {
  const { player, play, become, blocked } = setUp()
  play.mockRejectedValue(new DOMException('', 'NotAllowedError'))
  player.play()
  player.play()
  await settled()
  expect([blocked, player.playing()]).toEqual([[true], false])
  // A pause that interrupts the start reports nothing.
  play.mockRejectedValue(new DOMException('', 'AbortError'))
  player.play()
  await settled()
  play.mockResolvedValue()
  become({ paused: false })
  player.play()
  await settled()
  expect([blocked, player.playing()]).toEqual([[true, false], true])
})

test('a film that has ended begins again only after a seek back', () => {
  const { player, play, become } = setUp()
  play.mockResolvedValue()
  become({ ended: true })
  player.play()
  expect(play).not.toHaveBeenCalled()
  become({ ended: false })
  player.play()
  expect(play).toHaveBeenCalledOnce()
})

test('it waits for data until there is some, and reports a film that it cannot play', () => {
  const { player, video, become, errors } = setUp()
  const seen = ['waiting', 'playing', 'waiting', 'seeked'].map((event) => {
    video.dispatchEvent(new Event(event))
    return player.stalled()
  })
  expect(seen).toEqual([true, false, true, false])
  video.dispatchEvent(new Event('waiting'))
  become({ ended: true })
  expect(player.stalled()).toBe(false)
  video.dispatchEvent(new Event('error'))
  expect(errors).toEqual(['unsupported'])
})

test('it releases the file at the end', () => {
  const { host, player, video, errors } = setUp()
  player.destroy()
  video.dispatchEvent(new Event('error'))
  expect([host.childElementCount, video.getAttribute('src'), errors]).toEqual([0, null, []])
})
