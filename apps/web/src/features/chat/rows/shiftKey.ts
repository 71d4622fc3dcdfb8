let held = false

/** Whether Shift is held right now. Menus close before their entries run, so the event itself comes too late. */
export const isShiftHeld = (): boolean => held

const follow = (event: KeyboardEvent | PointerEvent) => {
  held = event.shiftKey
}
for (const type of ['keydown', 'keyup', 'pointerdown'] as const) window.addEventListener(type, follow, true)
window.addEventListener('blur', () => {
  held = false
})
