/*
 * Checks how a display's name becomes a socket address: display 10 on a host means port 6000 + 10.
 */
import { expect, test } from 'vitest'
import { displayAddress } from './inputHook'

test.each([
  [':0', { path: '/tmp/.X11-unix/X0' }],
  ['unix:1.0', { path: '/tmp/.X11-unix/X1' }],
  ['localhost:10.0', { host: 'localhost', port: 6010 }],
  ['', null],
  ['wayland-0', null],
])('the display "%s"', (display, address) => expect(displayAddress(display)).toEqual(address))
