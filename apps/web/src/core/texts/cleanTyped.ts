/**
 * The field's text, cleaned, with the caret left in its place. React would find another text than the one typed, and
 * move the caret to the end.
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
