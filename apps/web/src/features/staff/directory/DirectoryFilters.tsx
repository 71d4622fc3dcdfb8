import { Input, Segmented } from '@kelva/ui'
import { useStaffI18n } from '../kit'
import './directory.css'

/** The server refuses longer texts. */
const SEARCH_MAX = 100

interface DirectoryFiltersProps {
  /** The group of its texts. */
  of: 'users' | 'communities'
  search: string
  onSearch: (text: string) => void
  children: React.ReactNode
}

/** The search field and the filters of a directory. */
export function DirectoryFilters({ of, search, onSearch, children }: DirectoryFiltersProps) {
  const { t } = useStaffI18n()
  return (
    <div className="staff-filters">
      <Input
        fieldClassName="staff-filters-search"
        icon="search"
        type="search"
        label={t(`${of}.search`)}
        placeholder={t(`${of}.searchPlaceholder`)}
        value={search}
        maxLength={SEARCH_MAX}
        autoComplete="off"
        spellCheck={false}
        onChange={(event) => onSearch(event.target.value)}
      />
      {children}
    </div>
  )
}

interface FilterChoiceProps<Value extends string> {
  label: string
  /** The group of the values' texts. */
  texts: string
  values: readonly Value[]
  value: Value
  onChange: (value: Value) => void
}

export function FilterChoice<Value extends string>({
  label,
  texts,
  values,
  value,
  onChange,
}: FilterChoiceProps<Value>) {
  const { t } = useStaffI18n()
  return (
    <div className="staff-filters-choice">
      <span className="qv-field-label" aria-hidden="true">
        {label}
      </span>
      <Segmented
        label={label}
        value={value}
        options={values.map((one) => ({ value: one, label: t(`${texts}.${one}`) }))}
        onValueChange={onChange}
      />
    </div>
  )
}

/** The value if it is one of the list, else the first one; people may edit addresses by hand. */
export const oneOf = <Value extends string>(values: readonly Value[], value: string): Value =>
  values.find((one) => one === value) ?? values[0]!
