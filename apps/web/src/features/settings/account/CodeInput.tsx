import { Input, type InputProps } from '@kelva/ui'

export const CODE_LENGTH = 6

interface CodeInputProps extends Pick<InputProps, 'label' | 'help' | 'error' | 'autoFocus'> {
  value: string
  onChange: (code: string) => void
}

/** A field for the six digits from an app or a message; other pasted characters are removed. */
export const CodeInput = ({ onChange, autoFocus = true, ...field }: CodeInputProps) => (
  <Input
    {...field}
    autoFocus={autoFocus}
    inputMode="numeric"
    autoComplete="one-time-code"
    onChange={(event) => onChange(event.target.value.replace(/\D/g, '').slice(0, CODE_LENGTH))}
  />
)
