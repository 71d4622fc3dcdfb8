export const BIRTH_PROMPT_SNOOZE_MS = 24 * 60 * 60_000

const keyOf = (userId: string) => `kelva.birthDatePrompt.snoozedUntil:${userId}`

export function isBirthDatePromptSnoozed(userId: string, now = Date.now()): boolean {
  try {
    return Number(localStorage.getItem(keyOf(userId))) > now
  } catch {
    return false
  }
}

export function snoozeBirthDatePrompt(userId: string): void {
  try {
    localStorage.setItem(keyOf(userId), String(Date.now() + BIRTH_PROMPT_SNOOZE_MS))
  } catch {
    // The prompt then stays away only until the page is loaded again.
  }
}
