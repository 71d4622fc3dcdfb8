import { Input, ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { communityKeys } from '../../core/communities/communities'
import { ApiError } from '../../core/server/api'
import { ensureNamespaces } from '../../core/texts/i18n'
import { useDraft } from '../parts/draft'
import { mergeBits, mergeLists, mergeMasks } from '../parts/edits'
import { SelectCheckbox } from '../parts/SelectCheckbox'
import { UnsavedBar } from '../parts/UnsavedBar'
import { blockIfDirty, useDirtyStore } from '../parts/unsaved'
import { openApp } from '../testApp'
import { DebouncedSlider, SettingsBlock, useCommunityDraftForm } from '.'

beforeAll(() => ensureNamespaces(['communitySettings', 'community']))
beforeEach(() => useDirtyStore.setState({ dirty: false, alert: 0 }))

interface Fields {
  name: string
  topic: string
}

function Section({ id = '1', base = { name: 'Eski', topic: '' } }: { id?: string; base?: Fields }) {
  const form = useCommunityDraftForm(id, base, (changes) => changes)
  return (
    <>
      <Input
        label="Ad"
        value={form.value?.name ?? ''}
        onChange={(event) => form.update({ name: event.target.value })}
      />
      <UnsavedBar
        visible={form.dirty}
        onReset={form.discard}
        onSave={form.submit}
        saving={form.saving}
        isOvertaken={form.isOvertaken}
        error={form.error}
      />
    </>
  )
}

function setup() {
  const answers: ((response: Response) => void)[] = []
  const fetch = vi.fn((_url: URL, _init: RequestInit) => new Promise<Response>((resolve) => answers.push(resolve)))
  vi.stubGlobal('fetch', fetch)
  const queryClient = new QueryClient()
  queryClient.setQueryData(communityKeys.detail('1'), { id: '1', name: 'Eski', memberCount: 3 })
  const page = (section: React.ReactNode) => (
    <QueryClientProvider client={queryClient}>
      <ToastProvider>{section}</ToastProvider>
    </QueryClientProvider>
  )
  const { rerender } = render(page(<Section />))
  return {
    queryClient,
    fetch,
    answer: (status: number, body: unknown) => answers.shift()?.(Response.json(body, { status })),
    rerender: (section: React.ReactNode) => rerender(page(section)),
    name: screen.getByRole<HTMLInputElement>('textbox', { name: 'Ad' }),
    bar: () => screen.queryByTestId('unsaved-bar'),
    save: () => userEvent.click(screen.getByRole('button', { name: 'Kaydet' })),
  }
}

test('what is typed while a save runs is kept, and the bar with it', async () => {
  const { name, save, answer, fetch, queryClient, bar } = setup()
  await userEvent.type(name, ' ad')
  await save()
  await userEvent.type(name, '!')
  answer(200, { name: 'Eski ad' })
  await screen.findByText('Değişiklikler kaydedildi')
  expect(JSON.parse(String(fetch.mock.calls[0]?.[1].body))).toEqual({ name: 'Eski ad' })
  expect(queryClient.getQueryData(communityKeys.detail('1'))).toEqual({ id: '1', name: 'Eski ad', memberCount: 3 })
  expect(name.value).toBe('Eski ad!')
  expect(bar()).not.toBeNull()
})

test('after saving by keyboard, the focus is back in the field that had it before', async () => {
  const { name, answer, bar } = setup()
  await userEvent.type(name, ' ad')
  await userEvent.tab()
  await userEvent.tab()
  const button = document.activeElement as HTMLButtonElement
  expect(button.textContent).toBe('Kaydet')
  await userEvent.keyboard('{Enter}')
  // Browsers take the focus from a disabled button; here the test has to do it.
  button.disabled = false
  button.blur()
  answer(200, { name: 'Eski ad' })
  await waitFor(() => expect(bar()).toBeNull())
  expect(document.activeElement).toBe(name)
})

test('if somebody else changes the record during a save, it is read again, since the answer may be older', async () => {
  const { name, save, answer, queryClient } = setup()
  await userEvent.type(name, ' ad')
  await save()
  queryClient.setQueryData(communityKeys.detail('1'), { id: '1', name: 'Eski ad', tags: ['theirs'] })
  answer(200, { name: 'Eski ad', tags: [] })
  await screen.findByText('Değişiklikler kaydedildi')
  expect(queryClient.getQueryState(communityKeys.detail('1'))?.isInvalidated).toBe(true)
})

test('a save that would overwrite somebody else’s change says so before', async () => {
  const { name, rerender, bar } = setup()
  await userEvent.type(name, ' ad')
  expect(bar()?.textContent).not.toContain('başkası')
  rerender(<Section base={{ name: 'Onların adı', topic: '' }} />)
  expect([name.value, bar()?.textContent]).toEqual(['Eski ad', expect.stringContaining('başkası da değiştirdi')])
})

test('a failed save keeps the edits and says why, and nothing more once they are taken back', async () => {
  const { name, save, answer, bar } = setup()
  await userEvent.type(name, '?')
  await save()
  answer(403, { code: 'FORBIDDEN', message: 'Yetkin yok.' })
  expect((await screen.findByRole('alert')).textContent).toBe('Yetkin yok.')
  expect(name.value).toBe('Eski?')
  await userEvent.type(name, '{Backspace}')
  expect(bar()).toBeNull()
  await userEvent.type(name, '!')
  expect(bar()).not.toBeNull()
  expect(screen.queryByRole('alert')).toBeNull()
  await save()
  answer(403, { code: 'FORBIDDEN', message: 'Yetkin yok.' })
  await screen.findByRole('alert')
})

test('edits of one community never reach the next one on the same screen', async () => {
  const { name, rerender, bar } = setup()
  await userEvent.type(name, ' ad')
  rerender(<Section id="2" base={{ name: 'Başka', topic: '' }} />)
  expect(name.value).toBe('Başka')
  expect(bar()).toBeNull()
})

test('lists and flags that two people change at once keep both changes, and a saved one does not come back', async () => {
  const merges = { tags: mergeLists<string>, flags: mergeBits }
  const { result, rerender } = renderHook(({ base }) => useDraft(base, '1', merges), {
    initialProps: { base: { tags: ['a', 'b'], flags: 0b001 } },
  })
  act(() => result.current.update({ tags: ['b', 'mine'], flags: 0b011 }))
  rerender({ base: { tags: ['a', 'b', 'theirs'], flags: 0b100 } })
  const both = { tags: ['b', 'mine', 'theirs'], flags: 0b110 }
  expect(result.current.changes).toEqual(both)

  await act(() => result.current.save(async () => rerender({ base: both })))
  rerender({ base: { tags: ['theirs'], flags: 0 } })
  expect(result.current.dirty).toBe(false)
})

test.each([
  ['stands where the record shows it', 0b101, new ApiError(0, 'NETWORK', ''), true],
  ['has failed where the record lacks it', 0b100, new ApiError(0, 'NETWORK', ''), false],
  ['has failed where it was refused', 0b101, new ApiError(403, 'FORBIDDEN', ''), false],
])('a save without an answer %s', async (_, flags, reason, isSaved) => {
  const merges = { flags: mergeBits }
  const { result, rerender } = renderHook(({ base }) => useDraft(base, '1', merges), {
    initialProps: { base: { flags: 0 } },
  })
  act(() => result.current.update({ flags: 0b001 }))
  const save = result.current.save(async () => {
    rerender({ base: { flags } })
    throw reason
  })
  await act(() => (isSaved ? expect(save).resolves.toBeUndefined() : expect(save).rejects.toBe(reason)))
  expect(result.current.dirty).toBe(flags === 0b100)
})

test('a flag that is saved, or that somebody else has set too, stays set beside the next one', () => {
  const merges = { flags: mergeBits, mask: mergeMasks }
  const { result, rerender } = renderHook(({ base }) => useDraft(base, '1', merges), {
    initialProps: { base: { flags: 0, mask: 0n } },
  })
  act(() => result.current.update({ flags: 0b01, mask: 1n << 40n }))
  act(() => result.current.update({ flags: 0b11, mask: 3n << 40n }))
  rerender({ base: { flags: 0b01, mask: 1n << 40n } })
  expect(result.current.value).toEqual({ flags: 0b11, mask: 3n << 40n })
})

test('leaving is refused with a warning until the edits are gone', async () => {
  const { name, bar, rerender } = setup()
  expect(blockIfDirty()).toBe(false)
  await userEvent.type(name, '!')
  expect(blockIfDirty()).toBe(true)
  await waitFor(() => expect(bar()?.textContent).toContain('Dikkat'))
  await userEvent.tab()
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement).toBe(name)
  expect([name.value, blockIfDirty(), useDirtyStore.getState().alert]).toEqual(['Eski', false, 0])
  await userEvent.type(name, '!')
  rerender(null)
  expect(blockIfDirty()).toBe(false)
})

test('a mixed box selects everything, a disabled one nothing', async () => {
  const onChange = vi.fn()
  const { rerender } = render(<SelectCheckbox checked={false} mixed label="Hepsi" onChange={onChange} />)
  await userEvent.click(screen.getByRole('checkbox', { name: 'Hepsi' }))
  expect(onChange).toHaveBeenCalledExactlyOnceWith(true)
  rerender(<SelectCheckbox checked={false} disabled reason="Sahibi seçilemez" label="Hepsi" onChange={onChange} />)
  await userEvent.click(screen.getByRole('checkbox', { name: 'Hepsi' }))
  expect(onChange).toHaveBeenCalledTimes(1)
})

test('a slider at rest commits through the screen as it is then, not as it was at the movement', async () => {
  const [early, late] = [vi.fn(), vi.fn()]
  const slider = (value: number, onCommit: (value: number) => void) => (
    <DebouncedSlider label="Ses" min={0} max={100} value={value} delay={20} format={String} onCommit={onCommit} />
  )
  const { rerender } = render(slider(50, early))
  fireEvent.change(screen.getByRole('slider'), { target: { value: '51' } })
  rerender(slider(50, late))
  await waitFor(() => expect(late).toHaveBeenCalledExactlyOnceWith(51))
  expect(early).not.toHaveBeenCalled()
})

test('a link to a part of the section that is open already leads there, too', async () => {
  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView').mockReturnValue()
  const { go } = await openApp(<SettingsBlock id="raid" title="Baskın" />, '/settings')
  expect(scroll).not.toHaveBeenCalled()
  await go('/settings#raid')
  expect(scroll).toHaveBeenCalled()
})
