import './brand.css'

/** The rules of the brand, each with its term. */
export function RuleList({ items }: { items: readonly (readonly [term: string, text: string])[] }) {
  return (
    <ul className="brand-rules qv-t-body">
      {items.map(([term, text]) => (
        <li key={term}>
          <b>{term}</b> — {text}
        </li>
      ))}
    </ul>
  )
}
