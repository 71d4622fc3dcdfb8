import { act, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { CommunityHome } from '../../../core/communities/communityRecords'
import { api } from '../../../core/server/api'
import { openApp } from '../../../shell/testApp'
import { type HomeEditing, useHomeEditing } from './useHomeEditing'

const layout = { sections: [], featuredChannelIds: [], bannerFocus: { x: 0.5, y: 0.5 } }
const home = { layout, welcomeText: '' } as unknown as CommunityHome

let editing: HomeEditing | undefined
function Page() {
  editing = useHomeEditing('9', home)
  return null
}

test('what is written while the page is being saved stays in the editor', async () => {
  let answer = (_: unknown) => {}
  vi.spyOn(api, 'put').mockImplementation(() => new Promise((resolve) => (answer = resolve as typeof answer)))
  await openApp(<Page />)
  await waitFor(() => expect(editing).toBeDefined())
  act(() => editing?.begin())
  act(() => editing?.change({ welcomeText: 'Merhaba' }))
  act(() => void editing?.save())
  act(() => editing?.change({ welcomeText: 'Merhaba!' }))
  await act(async () => answer({ id: '9' }))
  expect(editing).toMatchObject({ isEditing: true, isDirty: true, layout: { welcomeText: 'Merhaba!' } })

  act(() => void editing?.save())
  await act(async () => answer({ id: '9' }))
  expect(editing?.isEditing).toBe(false)
})
