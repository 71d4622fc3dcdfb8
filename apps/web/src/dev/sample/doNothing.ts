/** For the presses that a component needs a handler for, and that lead nowhere in the gallery. */
export const doNothing = () => {}
