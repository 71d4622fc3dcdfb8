/**
 * The field's text, cleaned, with the caret where the person left it. Left to React, which finds another text than the
 * one typed, the caret would jump to the end.
 */
export function cleanTyped(field: HTMLInputElement, clean: (text: string) => string): string {
  const typed = field.value
  const cleaned = clean(typed)
  if (cleaned !== typed) {
    const caret = clean(typed.slice(0, field.selectionStart ?? typed.length)).length
    field.value = cleaned
    field.setSelectionRange(caret, caret)
  }
  return cleaned
}
