import { toCode } from '@kelva/shared/folding'
import { Input, type InputProps } from '@kelva/ui'

interface StaffCodeFieldProps extends Omit<InputProps, 'onChange' | 'spellCheck' | 'autoCapitalize' | 'autoCorrect'> {
  onValueChange: (code: string) => void
}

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
