import { type DragEvent, useState } from 'react'

const carriesFiles = (event: DragEvent) => event.dataTransfer.types.includes('Files')

/** Lets files be dropped on an element. Dragged text is left alone. */
export function useFileDrop(enabled: boolean, onFiles: (files: File[]) => void) {
  // Each element that the pointer enters or leaves sends events; over the view their sum stays above zero.
  const [depth, setDepth] = useState(0)
  const accept = (event: DragEvent, then: () => void) => {
    if (!enabled || !carriesFiles(event)) return
    event.preventDefault()
    then()
  }
  return {
    isOver: enabled && depth > 0,
    dropProps: {
      onDragEnter: (event: DragEvent) => accept(event, () => setDepth((count) => count + 1)),
      onDragLeave: (event: DragEvent) => accept(event, () => setDepth((count) => Math.max(0, count - 1))),
      onDragOver: (event: DragEvent) => accept(event, () => {}),
      onDrop: (event: DragEvent) =>
        accept(event, () => {
          setDepth(0)
          onFiles([...event.dataTransfer.files])
        }),
    },
  }
}
