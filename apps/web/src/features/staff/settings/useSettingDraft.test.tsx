/*
 * Tests setting drafts through rendered forms, with `fetch` replaced by a small server whose state
 * is one shared object. A test changes that object to play a colleague, a refusal or a lost
 * answer, then checks the fields and the recorded writes. A save reads the settings before it
 * writes, so such a change matters even when the page has not read it yet. The object is reset
 * before each test.
 */
import {
  isRelaxingChange,
  SETTING_DEFAULTS,
  type SettingValues,
  type StaffSettingsAnswer,
} from '@kelva/contract/staff/settings'
import { ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider, useQuery } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { StaffNumberField, SudoProvider, staffQueryKeys } from '../kit'
import { storedSetting, useStaffSettings } from './api'
import { MaintenanceBannerCard } from './cards/MaintenanceBannerCard'
import { SettingSaveFooter } from './SettingCard'
import { useSettingDraft } from './useSettingDraft'

/** A server that can ask for a code, and whose writes can be delayed. */
const server = {
  discovery: SETTING_DEFAULTS.discovery,
  signupAge: { minAge: 18 },
  maintenanceBanner: SETTING_DEFAULTS.maintenanceBanner,
  wantsCode: false,
  isDown: false,
  losesAnswers: false,
  writes: [] as unknown[],
  /** Finishes the delayed write. */
  release: null as (() => void) | null,
  holdsWrites: false,
}

/**
 * The order of the branches counts: the code request comes first, then reads, and the rest is
 * taken as a write. So `isDown` refuses reads but lets a write through, while `wantsCode` refuses
 * writes only.
 */
async function answer(url: URL, { method, body }: RequestInit): Promise<Response> {
  const refuse = (code: string, message = '') => Response.json({ code, message }, { status: 403 })
  if (url.pathname.endsWith('/staff/sudo')) {
    server.wantsCode = false
    return Response.json({})
  }
  if (method === 'GET') {
    if (server.isDown) return refuse('MISSING_PERMISSIONS')
    const { discovery, signupAge, maintenanceBanner } = server
    const settings = Object.entries({ discovery, signupAge, maintenanceBanner }).map(([key, value]) => ({ key, value }))
    return Response.json({ settings })
  }
  if (server.wantsCode) return refuse('STAFF_SUDO_REQUIRED')
  const { value } = JSON.parse(String(body))
  // Recorded before the delay and before anything is stored, so `writes` lists what has arrived,
  // not what took effect.
  server.writes.push(value)
  // Leaves the resolver in `server.release`. A test waits until it is set, which shows that the
  // write has arrived, and calls it to let the write go on.
  if (server.holdsWrites) await new Promise<void>((resolve) => (server.release = resolve))
  // Returns before the value is stored: a change from 18 to 16 is answered with an approval, and
  // the server keeps 18.
  if (url.pathname.endsWith('signupAge') && isRelaxingChange('signupAge', server.signupAge, value)) {
    return Response.json({ approval: { id: '1' } })
  }
  // Servers return the fields of a record in their own order.
  const stored = Object.fromEntries(Object.entries(value as object).reverse())
  // The last part of the path is the setting's key and also the field of `server`.
  Object.assign(server, { [url.pathname.split('/').at(-1)!]: stored })
  // Thrown after storing, so the value is saved although the caller sees a failed request.
  if (server.losesAnswers) throw new TypeError('connection lost')
  return Response.json({ value })
}

/** Some sections read their setting together with other data. */
function useOwnRead() {
  // Keeps the answer under a query key of its own, so the draft is also tested where its setting
  // does not come from the settings list.
  return useQuery({ queryKey: staffQueryKeys.automod, queryFn: () => api.get<StaffSettingsAnswer>('/staff/settings') })
}

function BannerCard() {
  const { data } = useStaffSettings()
  return data && <MaintenanceBannerCard setting={storedSetting(data, 'maintenanceBanner')} canEdit />
}

/**
 * The form is drawn even before the answer has arrived, with an undefined setting.
 */
function Discovery({ read = useStaffSettings }: { read?: typeof useOwnRead }) {
  const { data } = read()
  const draft = useSettingDraft('discovery', storedSetting(data, 'discovery'))
  const field = (name: keyof SettingValues['discovery']) => (
    <StaffNumberField
      label={name}
      value={draft.draft[name]}
      min={0}
      max={30}
      onValueChange={(value) => draft.setDraft({ ...draft.draft, [name]: value })}
    />
  )
  return (
    <>
      {field('minAgeDays')}
      {field('minMembers')}
      <SettingSaveFooter draft={draft} canEdit />
    </>
  )
}

/**
 * The label shows the draft's age and a click sets 16, so finding the button as '18+' also proves
 * the value shown.
 */
function SignupAge() {
  const { data } = useStaffSettings()
  const draft = useSettingDraft('signupAge', storedSetting(data, 'signupAge'))
  return (
    <>
      <button type="button" onClick={() => draft.setDraft({ minAge: 16 })}>
        {draft.draft.minAge}+
      </button>
      <SettingSaveFooter draft={draft} canEdit />
    </>
  )
}

// The tests look for the Turkish texts, so these must be loaded first. 'Kaydet' is save, 'Sıfırla'
// is reset and 'Vazgeç' is cancel.
beforeAll(() => ensureNamespaces(['staff']))
beforeEach(() => {
  const { discovery, maintenanceBanner } = SETTING_DEFAULTS
  Object.assign(server, { discovery, maintenanceBanner, signupAge: { minAge: 18 }, writes: [] })
  Object.assign(server, { wantsCode: false, isDown: false, losesAnswers: false, holdsWrites: false, release: null })
  vi.stubGlobal('fetch', vi.fn(answer))
})

async function open(card: React.ReactNode) {
  // A new client for each test keeps cached answers apart, and without retries a refused read
  // fails at once.
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  render(
    <QueryClientProvider client={queryClient}>
      <ToastProvider>
        <SudoProvider>{card}</SudoProvider>
      </ToastProvider>
    </QueryClientProvider>,
  )
  // Typing starts only after the first read, so that edits are based on the stored values.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0))
  return { readAgain: () => queryClient.invalidateQueries({ queryKey: staffQueryKeys.settings }) }
}

const days = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'minAgeDays' })
const members = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'minMembers' })
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })
const write = async (field: HTMLElement, text: string) => {
  // Clearing also focuses the field, which is where `keyboard` then types.
  await userEvent.clear(field)
  await userEvent.keyboard(text)
}
const shown = () => [days().value, members().value]

test('a save contains only the user’s changes, applied to what colleagues have stored meanwhile', async () => {
  await open(<Discovery />)
  await write(days(), '7')
  // The page still knows 1 and 3. The user's 7 and the colleague's 20 touch different fields, so
  // the save must carry both.
  server.discovery = { minAgeDays: 1, minMembers: 20 }
  // The second click must not cause a second write.
  await userEvent.dblClick(button('Kaydet'))
  await screen.findByText('Kaydedildi')
  expect(server.writes).toEqual([{ minAgeDays: 7, minMembers: 20 }])
  await waitFor(() => expect(shown()).toEqual(['7', '20']))
  expect(button('Kaydet').disabled).toBe(true)
})

test.each([
  ['the list of settings', undefined],
  ['a section of its own', useOwnRead],
])('changes made during a save are kept, also a change back to the old value, when read with %s', async (_, read) => {
  await open(<Discovery read={read} />)
  server.holdsWrites = true
  await write(days(), '7')
  await userEvent.click(button('Kaydet'))
  await waitFor(() => expect(server.release).not.toBeNull())
  // This equals the value from before the save, yet it is a change against the 7 being stored, so
  // it must not be dropped as unchanged.
  await write(days(), '1')
  await write(members(), '9')
  server.release?.()
  await screen.findByText('Kaydedildi')
  await waitFor(() => expect(button('Sıfırla').disabled).toBe(false))
  expect(shown()).toEqual(['1', '9'])
  await userEvent.click(button('Sıfırla'))
  // Reset returns to what the save has stored, 7, and not to the 1 from before it.
  expect(shown()).toEqual(['7', '3'])
})

test('a colleague’s newer value of the same field is not overwritten without a notice', async () => {
  const { readAgain } = await open(<Discovery />)
  await write(days(), '7')
  // Reading the same values again must raise no notice, though the draft differs from them.
  await readAgain()
  expect(screen.queryByRole('alert')).toBeNull()
  // Both fields change, but only the days were edited: they keep the typed 7 and raise the notice,
  // while the members move to 20.
  server.discovery = { minAgeDays: 2, minMembers: 20 }
  await readAgain()
  await screen.findByText(/aynı alanı değiştirdi/)
  expect(shown()).toEqual(['7', '20'])
  // After that notice the user may save; but they do not know about a still newer value.
  server.discovery = { minAgeDays: 3, minMembers: 20 }
  // The notice was about 2, but this save finds 3, so nothing is written. The next click is made
  // after that news and may overwrite it.
  await userEvent.click(button('Kaydet'))
  await waitFor(() => expect(button('Kaydet').disabled).toBe(false))
  expect(server.writes).toEqual([])
  await userEvent.click(button('Kaydet'))
  await screen.findByText('Kaydedildi')
  expect(server.writes).toEqual([{ minAgeDays: 7, minMembers: 20 }])
  expect(shown()).toEqual(['7', '20'])
})

test('a cancelled code keeps the draft without an error; a refusal gives the reason', async () => {
  await open(<Discovery />)
  await write(days(), '7')
  server.wantsCode = true
  await userEvent.click(button('Kaydet'))
  await userEvent.click(await screen.findByRole('button', { name: 'Vazgeç' }))
  await waitFor(() => expect(button('Kaydet').disabled).toBe(false))
  expect(screen.queryByRole('alert')).toBeNull()
  expect(days().value).toBe('7')

  // The code is still wanted, but the read before the write is refused first, so its reason is the
  // one shown.
  server.isDown = true
  await userEvent.click(button('Kaydet'))
  expect((await screen.findByRole('alert')).textContent).toBe('Rolünün bu işlem için yetkisi yok.')
  await userEvent.click(button('Sıfırla'))
  expect(screen.queryByRole('alert')).toBeNull()
  expect(server.writes).toEqual([])
})

test('a save succeeds even if its value cannot be read again', async () => {
  await open(<Discovery />)
  server.holdsWrites = true
  await write(days(), '7')
  await userEvent.click(button('Kaydet'))
  await waitFor(() => expect(server.release).not.toBeNull())
  // Set once the write has arrived: the read before it has passed, and only later reads fail.
  server.isDown = true
  server.release?.()
  await screen.findByText('Kaydedildi')
  await waitFor(() => expect(button('Sıfırla').disabled).toBe(true))
  expect(shown()).toEqual(['7', '3'])
})

test('when a change waits for a second person, the field shows the stored value', async () => {
  await open(<SignupAge />)
  await userEvent.click(button('18+'))
  await userEvent.click(button('Kaydet'))
  await screen.findByText('İstek onaya gönderildi')
  // Nothing was stored, so the draft goes from 16 back to 18 and there is nothing left to save.
  expect(await screen.findByRole('button', { name: '18+' })).toBeDefined()
  await waitFor(() => expect(button('Kaydet').disabled).toBe(true))
})

test('a save whose answer was lost shows the stored value', async () => {
  await open(<Discovery />)
  await write(days(), '7')
  server.losesAnswers = true
  await userEvent.click(button('Kaydet'))
  await waitFor(() => expect(server.writes).toHaveLength(1))
  // The server did store 7. The draft has to be recognised as saved from the stored value,
  // although its fields come back in reverse order.
  await waitFor(() => expect(button('Sıfırla').disabled).toBe(true))
  expect(shown()).toEqual(['7', '3'])
  expect(screen.queryByRole('alert')).toBeNull()
  // Nor does the next edit show an error for a save that succeeded.
  await write(members(), '9')
  expect(screen.queryByRole('alert')).toBeNull()
})

test('an unfinished text is not published because a colleague has turned the banner on meanwhile', async () => {
  await open(<BannerCard />)
  await userEvent.type(await screen.findByRole('textbox', { name: /Türkçe/ }), 'Yarım')
  const theirs = { enabled: true, tone: 'danger', message: { tr: 'Bakım', en: 'Maintenance' } }
  Object.assign(server, { maintenanceBanner: theirs })
  // The draft was written with the banner off. Over the colleague's value it would go live at
  // once, so the first save is refused.
  await userEvent.click(button('Kaydet'))
  expect((await screen.findByRole('alert')).textContent).toContain('yürürlüğe aldı')
  expect(server.writes).toEqual([])
  // The form has taken over the colleague's switch, so the second save is made with the banner
  // visibly on.
  expect(screen.getByRole('switch').getAttribute('aria-checked')).toBe('true')
  await userEvent.click(button('Kaydet'))
  await screen.findByText('Kaydedildi')
  // The message is merged by language: the user's Turkish text goes beside the colleague's English
  // one.
  expect(server.writes).toEqual([{ ...theirs, message: { tr: 'Yarım', en: 'Maintenance' } }])
})
