import type { ReactNode } from 'react'
import './Highlight.css'

/** Start and end in 16-bit code units; the end is not part of the range. */
export type TextRange = readonly [start: number, end: number]

/** The ranges in text order, kept inside the text; those that overlap or touch become one. */
export function mergeRanges(ranges: readonly TextRange[], length: number): TextRange[] {
  const clamp = (position: number) => Math.min(Math.max(position, 0), length)
  const sorted = ranges
    .map(([start, end]) => [clamp(start), clamp(end)] as const)
    .filter(([start, end]) => end > start)
    .sort((a, b) => a[0] - b[0] || a[1] - b[1])
  const merged: TextRange[] = []
  for (const [start, end] of sorted) {
    const last = merged.at(-1)
    if (last && start <= last[1]) merged[merged.length - 1] = [last[0], Math.max(last[1], end)]
    else merged.push([start, end])
  }
  return merged
}

export interface HighlightProps {
  text: string
  ranges: readonly TextRange[]
  className?: string
  id?: string
}

export function Highlight({ text, ranges, className, id }: HighlightProps) {
  const pieces: ReactNode[] = []
  let position = 0
  for (const [start, end] of mergeRanges(ranges, text.length)) {
    pieces.push(
      text.slice(position, start),
      <mark key={start} className="qv-hl">
        {text.slice(start, end)}
      </mark>,
    )
    position = end
  }
  return (
    <span id={id} className={className}>
      {pieces}
      {text.slice(position)}
    </span>
  )
}
