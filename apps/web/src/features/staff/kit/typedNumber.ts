/** 1.250,50 and 1,250.50 without the thousands separator; 1.5 and 1,5 stay as they are. */
export function withoutGroups(text: string): string {
  if (/^-?[1-9]\d{0,2}(\.\d{3})+(,|$)/.test(text)) return text.replaceAll('.', '')
  return /^-?[1-9]\d{0,2}(,\d{3})+(\.|$)/.test(text) ? text.replaceAll(',', '') : text
}

/** The typed number: 1.250 and 1,250 are more than a thousand, 1.5 and 1,5 are one and a half. */
export const typedNumber = (text: string): number => Number(withoutGroups(text).replace(',', '.'))
