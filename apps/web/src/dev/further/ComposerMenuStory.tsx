/**
 * Draws nothing for the ComposerMenu entry; null leaves no element behind.
 */
export function ComposerMenuStory() {
  return null
}
