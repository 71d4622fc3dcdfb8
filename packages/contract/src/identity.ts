/** What a mobile number and a Turkish identity number look like. Whether they exist cannot be checked here. */

/** The number in its international form, however it was typed; null for anything but a mobile number in Türkiye. */
export function normalizeMobileNumber(text: string): string | null {
  const [, digits] = /^(?:\+90|90|0)?(5\d{9})$/.exec(text.replace(/[\s().-]/g, '')) ?? []
  return digits ? `+90${digits}` : null
}

/** Whether the last two of the eleven digits follow from the others. */
export function isValidIdentityNumber(text: string): boolean {
  if (!/^[1-9]\d{10}$/.test(text)) return false
  const digits = Array.from(text, Number)
  const sum = (chosen: number[]) => chosen.reduce((total, digit) => total + digit, 0)
  const odd = sum(digits.filter((_, index) => index < 9 && index % 2 === 0))
  const even = sum(digits.filter((_, index) => index < 8 && index % 2 === 1))
  const tenth = (((7 * odd - even) % 10) + 10) % 10
  return tenth === digits[9] && sum(digits.slice(0, 10)) % 10 === digits[10]
}
