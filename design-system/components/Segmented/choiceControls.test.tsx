/*
 * Checks what the choice controls do with keys, disabled options and errors. One table drives most
 * of it: a row picks a control from `CONTROLS`, `Controlled` holds its value as a calling
 * component would, and the test compares the reported values with the expected one. Two further
 * tests cover a disabled `TriState` and the error texts of `RadioGroup` and `SelectField`.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type ComponentType, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { RadioGroup } from '../RadioGroup/RadioGroup'
import { SelectField } from '../SelectField/SelectField'
import { Tabs } from '../Tabs/Tabs'
import { TriState } from '../TriState/TriState'
import { Segmented } from './Segmented'

/**
 * The disabled option comes first, so two ways lead onto it: one step left from `b`, and the wrap
 * from `c`, where (2 + 1) % 3 gives index 0.
 */
const options = [
  { value: 'a', label: 'A', disabled: true },
  { value: 'b', label: 'B' },
  { value: 'c', label: 'C' },
]

interface ChoiceProps {
  value: string
  onValueChange: (value: string) => void
}

const CONTROLS: Record<string, ComponentType<ChoiceProps>> = {
  segmented: (props) => <Segmented options={options} {...props} />,
  statuses: (props) => <Segmented options={['a', 'b', 'c']} arrowsOnlyMove {...props} />,
  tabs: (props) => <Tabs items={['a', 'b', 'c']} {...props} />,
  radios: (props) => <RadioGroup options={options} {...props} />,
  triState: ({ value, onValueChange }) => <TriState value={value as 'deny'} onValueChange={onValueChange} />,
}

function Controlled({ of, start, onChange }: { of: string; start: string; onChange: (value: string) => void }) {
  const [value, setValue] = useState(start)
  const Control = CONTROLS[of]!
  // Reports before it stores, so the mock records each value that the control hands out, even one
  // equal to the current value.
  const change = (next: string) => {
    onChange(next)
    setValue(next)
  }
  return <Control value={value} onValueChange={change} />
}

// The columns are the rule, the control, the value at the start, the keys, and the one value that
// must be reported, or null if nothing may be.
test.each<[string, string, string, string, string | null]>([
  ['stops at a disabled neighbour', 'segmented', 'b', '{ArrowLeft}', null],
  ['wraps onto a disabled one and stays', 'segmented', 'c', '{ArrowRight}', null],
  ['moves to an enabled neighbour', 'segmented', 'b', '{ArrowRight}', 'c'],
  ['is entered at the first enabled one when none is chosen', 'segmented', '', '{ArrowRight}', 'c'],
  ['leaves other keys alone', 'segmented', 'b', '{ArrowDown}', null],
  ['chooses nothing on the way', 'statuses', 'a', '{ArrowRight}{ArrowRight}', null],
  ['chooses where it stands', 'statuses', 'a', '{ArrowRight}{ArrowRight}{Enter}', 'c'],
  ['wraps', 'tabs', 'c', '{ArrowRight}', 'a'],
  ['skips disabled options', 'radios', 'c', '{ArrowDown}', 'b'],
  ['takes the keys of both axes', 'triState', 'deny', '{ArrowUp}', 'allow'],
])('%s (%s)', async (_, of, start, key, reached) => {
  const onChange = vi.fn()
  render(<Controlled of={of} start={start} onChange={onChange} />)
  await userEvent.tab() // the one tab stop is the selected item
  await userEvent.keyboard(key)
  // Compares the whole list of calls, so a value reported twice or on the way fails too: two
  // arrows and Enter on `statuses` must give just `c`.
  expect(onChange.mock.calls).toEqual(reached ? [[reached]] : [])
  // Focus has to arrive together with the choice, on the item that is now the tab stop.
  if (reached) expect(document.activeElement?.getAttribute('tabindex')).toBe('0')
})

test('a disabled three-way choice ignores everything; its own labels replace only what they name', async () => {
  const onValueChange = vi.fn()
  render(<TriState value="inherit" labels={{ allow: 'Evet' }} disabled onValueChange={onValueChange} />)
  expect(screen.getAllByRole('radio').map((radio) => radio.title)).toEqual(['Reddet', 'Varsayılan', 'Evet'])
  await userEvent.click(screen.getByRole('radio', { name: 'Evet' }))
  expect(onValueChange).not.toHaveBeenCalled()
})

test('what is wrong with a choice belongs to its field, for everybody', () => {
  render(
    <>
      <RadioGroup label="Neden" value={null} options={options} required error="Bir neden seç." />
      <SelectField label="Kanal" help="Uyarılar buraya gider." error="Kanalı seç.">
        <option value="">Seç</option>
      </SelectField>
    </>,
  )
  for (const [role, reason] of [
    ['radiogroup', 'Bir neden seç.'],
    ['combobox', 'Kanalı seç.'],
  ] as const) {
    // Finding the field by its description proves that the message is tied to the control and not
    // merely drawn near it.
    const field = screen.getByRole(role, { description: reason })
    expect(field.getAttribute('aria-invalid')).toBe('true')
  }
  // Each of the two fields announces its own error, and the help line of the drop-down has given
  // way to it.
  expect(screen.getAllByRole('alert')).toHaveLength(2)
  expect(screen.queryByText('Uyarılar buraya gider.')).toBeNull()
})
