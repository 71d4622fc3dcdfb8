import { Input, type InputProps } from '@kelva/ui'

interface StaffCodeFieldProps extends Omit<InputProps, 'onChange' | 'spellCheck' | 'autoCapitalize' | 'autoCorrect'> {
  onValueChange: (code: string) => void
}

/** By plain rules: a Turkish I would become a letter that no code may have, and a Turkish İ leaves its dot behind. */
export const toCode = (typed: string): string => typed.toLowerCase().replaceAll('i\u0307', 'i')

/** A code in small letters, as addresses and orders carry it. */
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
