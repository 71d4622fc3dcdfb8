import { Input, type InputProps } from '@kelva/ui'

export const CODE_LENGTH = 6

interface CodeInputProps extends Pick<InputProps, 'label' | 'help' | 'error' | 'autoFocus'> {
  value: string
  onChange: (code: string) => void
}

/** For the six digits that an app shows or a message brings; whatever is pasted with them falls away. */
export const CodeInput = ({ onChange, autoFocus = true, ...field }: CodeInputProps) => (
  <Input
    {...field}
    autoFocus={autoFocus}
    inputMode="numeric"
    autoComplete="one-time-code"
    onChange={(event) => onChange(event.target.value.replace(/\D/g, '').slice(0, CODE_LENGTH))}
  />
)
