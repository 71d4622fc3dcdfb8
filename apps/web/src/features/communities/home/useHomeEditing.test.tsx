/*
 * Tests the editing of a home page through a small component that runs the hook inside the app.
 * The component hands its latest result and the setter of its page data to the tests, which can so
 * act as the user and as the server. The cases cover typing during a save, changes by other
 * administrators, and a gateway update that arrives before the answer to a save.
 */
import type { CommunityHome } from '@kelva/contract/communities'
import { act, waitFor } from '@testing-library/react'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { handleDispatch } from '../../../core/gateway/gateway'
import { communityOf, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { api } from '../../../core/server/api'
import { openApp } from '../../../shell/testApp'
import { type HomeEditing, useHomeEditing } from './useHomeEditing'

const layout = { sections: [], featuredChannelIds: [], bannerFocus: { x: 0.5, y: 0.5 } }
/**
 * Holds only what the hook reads from a page, hence the cast.
 */
const homeOf = (changes: object = {}) =>
  ({ layout: { ...layout, ...changes }, welcomeText: '' }) as unknown as CommunityHome

/**
 * Replaced at each render, so it has to be read again after every act.
 */
let editing: HomeEditing | undefined
let receive: (home: CommunityHome) => void
function Page() {
  // React calls homeOf without arguments for the first state, which gives the default layout.
  const [home, setHome] = useState(homeOf)
  receive = setHome
  editing = useHomeEditing('9', home)
  return null
}

test('text that is written while the page is being saved stays in the editor', async () => {
  let answer = (_: unknown) => {}
  // Each request stays open until the test calls answer, which belongs to the latest one.
  vi.spyOn(api, 'put').mockImplementation(() => new Promise((resolve) => (answer = resolve as typeof answer)))
  await openApp(<Page />)
  await waitFor(() => expect(editing).toBeDefined())
  act(() => editing?.begin())
  act(() => editing?.change({ welcomeText: 'Merhaba' }))
  // Not awaited, because the request cannot end before the test answers it.
  act(() => void editing?.save())
  // The save began after one change and this is the second, so the counts differ and the editor
  // stays open.
  act(() => editing?.change({ welcomeText: 'Merhaba!' }))
  await act(async () => answer({ id: '9' }))
  await waitFor(() => expect(editing?.isSaving).toBe(false))
  expect(editing).toMatchObject({ isEditing: true, isDirty: true, layout: { welcomeText: 'Merhaba!' } })

  // Nothing is typed during this second save, so it closes the editor.
  act(() => void editing?.save())
  await act(async () => answer({ id: '9' }))
  await waitFor(() => expect(editing?.isEditing).toBe(false))
})

test('changes of another administrator do not count as own changes, and saving does not undo them', async () => {
  // The first save fails and later ones succeed.
  const put = vi.spyOn(api, 'put').mockRejectedValueOnce(new Error('no')).mockResolvedValue({ id: '9' })
  await openApp(<Page />)
  await waitFor(() => expect(editing).toBeDefined())
  act(() => editing?.begin())
  // Stands for a change by somebody else that arrives while the editor is open.
  act(() => receive(homeOf({ featuredChannelIds: ['7'] })))
  expect(editing?.isDirty).toBe(false)
  act(() => editing?.change({ welcomeText: 'Merhaba' }))
  await act(async () => editing?.save())
  expect(editing?.error).toBeTruthy()
  // The request carries the own text together with the other administrator's channel, not the
  // layout from when editing began.
  expect(put.mock.lastCall?.[1]).toMatchObject({ welcomeText: 'Merhaba', featuredChannelIds: ['7'] })

  // The reason of that failure is not shown at the next visit to the editor.
  act(() => editing?.change({ welcomeText: '' }))
  // The text is back to the saved one, so finish closes the editor instead of warning about
  // unsaved changes.
  act(() => editing?.finish())
  act(() => editing?.begin())
  expect(editing).toMatchObject({ isEditing: true, error: null })

  act(() => editing?.change({ welcomeText: 'Hoş geldin' }))
  act(() => editing?.reset())
  expect(editing).toMatchObject({ isDirty: false, layout: { welcomeText: '' } })
})

test('the answer to a save does not bring back an older name of the community', async () => {
  handleDispatch('READY', readyOf({ communities: [communityOf('9', { name: 'Eski' })] }))
  // The gateway reports the new name before the answer arrives with the old one, which must not
  // win.
  vi.spyOn(api, 'put').mockImplementation(async () => {
    handleDispatch('COMMUNITY_UPDATE', { id: '9', name: 'Yeni' })
    return { id: '9', name: 'Eski' } as never
  })
  await openApp(<Page />)
  await waitFor(() => expect(editing).toBeDefined())
  act(() => editing?.begin())
  act(() => editing?.change({ welcomeText: 'Merhaba' }))
  await act(async () => editing?.save())
  expect(useGatewayStore.getState().communities['9']?.name).toBe('Yeni')
})
