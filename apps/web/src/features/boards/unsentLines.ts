import { create } from 'zustand'
import { onAccountChange } from '../../core/account/accountReset'

/** Whoever writes a list ends a line with Enter and goes on, however long the server takes. */
export interface UnsentLine {
  id: number
  text: string
  isRefused: boolean
  /** Returns whether the server has it now. */
  send: (text: string) => Promise<boolean>
}

const NONE: readonly UnsentLine[] = []
/** By place. They are kept here since a dialog may be closed while its lines are on their way. */
const useLineStore = create<Readonly<Record<string, readonly UnsentLine[]>>>()(() => ({}))
onAccountChange(() => useLineStore.setState({}, true))

let lastId = 0
const sendingPlaces = new Set<string>()

export const useUnsentLines = (place: string) => useLineStore((lines) => lines[place] ?? NONE)

const linesAt = (place: string) => useLineStore.getState()[place] ?? NONE

const changeLine = (place: string, id: number, change: Partial<UnsentLine> | null) =>
  useLineStore.setState({
    [place]: linesAt(place).flatMap((line) => (line.id !== id ? line : change ? { ...line, ...change } : [])),
  })

/** One after the other, so that they keep their order. A refused one stays, and does not stop those behind it. */
async function sendLines(place: string): Promise<void> {
  if (sendingPlaces.has(place)) return
  sendingPlaces.add(place)
  for (;;) {
    const line = linesAt(place).find(({ isRefused }) => !isRefused)
    if (!line) break
    changeLine(place, line.id, (await line.send(line.text)) ? null : { isRefused: true })
  }
  sendingPlaces.delete(place)
}

export function sendLine(place: string, text: string, send: UnsentLine['send']): void {
  const line = { id: ++lastId, text, isRefused: false, send }
  useLineStore.setState({ [place]: [...linesAt(place), line] })
  void sendLines(place)
}

export function sendAgain(place: string, { id }: UnsentLine): void {
  changeLine(place, id, { isRefused: false })
  void sendLines(place)
}

/** Gives a refused line back to its field, in exchange for what is written there. */
export function swapLine(place: string, { id }: UnsentLine, text: string): void {
  changeLine(place, id, text.trim() ? { text } : null)
}
