/*
 * Runs two tables of cases, one for where a stored window opens again and one for the zoom steps.
 * Each window case hands a stored state and the work areas, primary first, to
 * `restoreWindowState`. Since `toMatchObject` compares only the fields an expectation names, a
 * case can state just the value it is about. No display or window is needed, because both
 * functions only compute from their arguments.
 */
import { describe, expect, test } from 'vitest'
import { nextZoom, restoreWindowState } from './windowState'

const area = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })
const LAPTOP = area(0, 0, 1366, 728)
const WIDE = area(0, 0, 2560, 1400)
/**
 * Starts where WIDE ends, so a window at x 2600 lies wholly on this display, and wholly outside
 * WIDE.
 */
const SECOND = area(2560, 0, 1920, 1040)

describe('where the main window opens', () => {
  const saved = { x: 100, y: 80, width: 1000, height: 700 }
  // A centred place is half the spare room: the 1000 by 700 window on WIDE gets x (2560 - 1000) /
  // 2 = 780 and y 350. At x 2441 only 2560 - 2441 = 119 px of the title remain, one too few; at y
  // -13 only 23 of its 36 px in height do, where 24 are needed.
  test.each([
    ['a first run leaves an edge free', null, [LAPTOP], { x: 69, y: 20, width: 1229, height: 688 }],
    ['a first run on a large display', {}, [WIDE], { x: 480, y: 200, width: 1600, height: 1000 }],
    ['without any display', null, [], { width: 1440, height: 960 }],
    ['where it was', saved, [WIDE], { ...saved, maximized: false }],
    ['maximised again, as it was', { ...saved, maximized: true }, [WIDE], { ...saved, maximized: true }],
    ['on the second display', { ...saved, x: 2600 }, [WIDE, SECOND], { x: 2600, y: 80 }],
    ['that display is gone', { ...saved, x: 2600 }, [WIDE], { x: 780, y: 350, width: 1000 }],
    ['the first display has no room for it', { ...saved, x: 9000, width: 1500 }, [LAPTOP, SECOND], { x: 2770 }],
    ['120 px of its title can be grasped', { ...saved, x: 2440 }, [WIDE], { x: 2440 }],
    ['119 px cannot', { ...saved, x: 2441 }, [WIDE], { x: 780 }],
    ['its title lies above the display', { ...saved, y: -13 }, [WIDE], { y: 350 }],
    ['too large for today’s displays', { ...saved, width: 4000, height: 20 }, [WIDE], { width: 2560, height: 600 }],
    [
      'a preset, kept to the display',
      { ...saved, size: '1920x1200', maximized: true },
      [area(0, 0, 1600, 900)],
      {
        ...area(0, 0, 1600, 900),
        maximized: false,
        size: '1920x1200',
      },
    ],
    [
      'a preset on the display where the window was',
      { ...saved, x: 2600, size: '1280x800' },
      [WIDE, SECOND],
      {
        x: 2880,
        y: 120,
      },
    ],
    [
      'rubbish',
      { x: 'left', width: Number.NaN, zoomFactor: '2', size: '1x1', maximized: 'yes' },
      [LAPTOP],
      {
        width: 1229,
        zoomFactor: 1,
        size: 'auto',
        maximized: false,
      },
    ],
    ['a zoom between the steps stays, one beyond them does not', { zoomFactor: 9 }, [LAPTOP], { zoomFactor: 2 }],
  ])('%s', (_, state, areas, expected) => expect(restoreWindowState(state, areas)).toMatchObject(expected))
})

// 0.95 is no step itself, so it shows that both directions go to the nearest step on their side.
test.each([
  [1, 'in', 1.1],
  [1.1, 'in', 1.25],
  [2, 'in', 2],
  [0.67, 'out', 0.67],
  [0.95, 'in', 1],
  [0.95, 'out', 0.9],
  [1.5, 'reset', 1],
] as const)('from a zoom of %s, %s leads to %s', (current, direction, next) => {
  expect(nextZoom(current, direction)).toBe(next)
})
