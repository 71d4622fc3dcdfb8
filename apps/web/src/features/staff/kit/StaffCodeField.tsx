import { Input, type InputProps } from '@kelva/ui'

interface StaffCodeFieldProps extends Omit<InputProps, 'onChange' | 'spellCheck' | 'autoCapitalize' | 'autoCorrect'> {
  onValueChange: (code: string) => void
}

/** Independent of the language: in Turkish, I would become a letter that codes may not have, and İ leaves its dot. */
export const toCode = (typed: string): string => typed.toLowerCase().replaceAll('i\u0307', 'i')

/** A lower-case code, as used in addresses and orders. */
export function StaffCodeField({ onValueChange, ...field }: StaffCodeFieldProps) {
  return (
    <Input
      {...field}
      spellCheck={false}
      autoCapitalize="none"
      autoCorrect="off"
      autoComplete="off"
      onChange={({ target }) => onValueChange(toCode(target.value))}
    />
  )
}
