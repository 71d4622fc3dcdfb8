import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { communityOf, readyOf } from '../core/realtime/fixtures'
import { applyRailLayout, useGatewayStore } from '../core/realtime/store'
import { RailEntryList, type RailListProps } from './RailEntryList'
import { useRailRows } from './railRows'
import { openApp } from './testApp'

const entry = (name: string) => screen.getByRole('button', { name })
const step = (name: string, key: string) => act(async () => fireEvent.keyDown(entry(name), { key, altKey: true }))

const NO_MENUS = { communityMenu: () => [], folderMenu: () => [] }

function List(props: Pick<RailListProps, 'onStep'>) {
  const rows = useRailRows()
  return <RailEntryList entries={rows} open={new Set()} onSelectCommunity={() => {}} {...NO_MENUS} {...props} />
}

async function openRail(onStep: RailListProps['onStep']) {
  const communities = [communityOf('5', { name: 'Ada' }), communityOf('6', { name: 'Bor' })]
  useGatewayStore.getState().apply('READY', readyOf({ communities }))
  await openApp(<List onStep={onStep} />)
}

test('a community moves by keyboard, keeps the focus and its new place is announced', async () => {
  const onStep = vi.fn<NonNullable<RailListProps['onStep']>>(async (_key, direction) => {
    if (direction === -1) return null
    applyRailLayout({ order: ['6', '5'], folders: [] })
    return { name: 'Ada', position: 2, folder: null }
  })
  await openRail(onStep)
  entry('Ada').focus()
  await step('Ada', 'ArrowUp')
  expect(screen.getByRole('status').textContent).toBe('')

  entry('Bor').focus()
  await step('Ada', 'ArrowDown')
  expect(screen.getByRole('status').textContent).toBe('Ada, 2. sıraya taşındı')
  expect(document.activeElement).toBe(entry('Ada'))
  expect(onStep.mock.calls).toEqual([
    ['c:5', -1],
    ['c:5', 1],
  ])
})

test('where nothing can be moved by keyboard, no shortcut is announced', async () => {
  await openRail(undefined)
  expect(entry('Ada').getAttribute('aria-keyshortcuts')).toBeNull()
})
