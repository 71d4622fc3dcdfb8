/*
 * Checks how formOver merges a person's edits with a record that a colleague has changed since the
 * editor opened. In both tests the first save throws and puts the merged form on screen; the
 * second succeeds with the same newest record, because that record has become the new starting
 * point.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useEditorForm } from './useEditorForm'

const ITEM = { name: { tr: 'Mavi', en: 'Bleu' }, price: 100, position: 1, enabled: false }
const open = (item: typeof ITEM) => renderHook(() => useEditorForm(item, (one) => ({ ...(one ?? ITEM) }))).result

test('a colleague’s change is kept, and is shown before it can be overwritten', () => {
  const editor = open({ ...ITEM, enabled: true })
  act(() => editor.current.change({ enabled: false, price: 120 }))
  act(() => editor.current.change({ enabled: true, name: { tr: 'Mavi', en: 'Blue' } }))
  const newest = { name: { tr: 'Gök mavisi', en: 'Bleu' }, price: 90, position: 7, enabled: false }
  // Reads editor.current at the time of the call, since a render replaces formOver and the form it
  // closes over.
  const save = () => editor.current.formOver(newest)
  // The price is contested: it began at 100, the person typed 120 and the colleague 90. enabled
  // went to false and back to true, so it counts as unchanged and takes the colleague's false.
  act(() => expect(save).toThrow())
  expect(save()).toEqual({ ...newest, price: 120, name: { tr: 'Gök mavisi', en: 'Blue' } })
})

test('a draft is not published because a colleague has put its record on sale', () => {
  const editor = open(ITEM)
  act(() => editor.current.change({ price: 1, position: 5 }))
  act(() => editor.current.change({ position: 1 }))
  const newest = { ...ITEM, position: 7, enabled: true }
  const save = () => editor.current.formOver(newest)
  act(() => expect(save).toThrow())
  // The position went from 1 to 5 and back, so it takes the newest 7; the price of 1 is a real
  // edit and stays.
  expect(editor.current.form).toEqual({ ...newest, price: 1 })
  expect(save()).toEqual({ ...newest, price: 1 })
  act(() => editor.current.change({ enabled: false }))
  expect(save()).toEqual({ ...newest, price: 1, enabled: false })
})
