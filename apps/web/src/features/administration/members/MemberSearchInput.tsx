import { Input } from '@kelva/ui'

interface MemberSearchInputProps {
  label: string
  placeholder: string
  value: string
  onChange: (text: string) => void
}

/** The search of a dialog in which members are chosen. */
export function MemberSearchInput({ onChange, ...field }: MemberSearchInputProps) {
  return (
    <Input
      {...field}
      autoFocus
      type="search"
      icon="search"
      autoComplete="off"
      onChange={(event) => onChange(event.target.value)}
      // Enter in the search must not confirm the dialog.
      onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
    />
  )
}
