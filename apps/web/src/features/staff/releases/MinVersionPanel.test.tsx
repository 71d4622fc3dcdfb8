import type { StaffReleases } from '@kelva/contract/staff/releases'
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { LastingDialogs, SudoProvider } from '../kit'
import { MinVersionPanel } from './MinVersionPanel'

const releases: StaffReleases = {
  latestVersion: '1.4.0',
  effectiveMinVersion: '1.2.0',
  envMinVersion: '1.0.0',
  minVersionOverride: '1.2.0',
  downloads: { win: { url: null }, winArm64: { url: null }, mac: { url: null } },
  updateFeedUrl: null,
  pendingApproval: null,
}

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))

test('only versions that people can update to can be requested, and so can the server’s own setting', async () => {
  const user = userEvent.setup()
  const post = vi.spyOn(api, 'post').mockResolvedValue({ approval: { id: '1' } })
  await openApp(
    <SudoProvider>
      <LastingDialogs>
        <MinVersionPanel releases={releases} />
      </LastingDialogs>
    </SudoProvider>,
  )
  const field = screen.getByRole<HTMLInputElement>('textbox')
  const send = screen.getByRole<HTMLButtonElement>('button', { name: 'Onaya gönder' })
  const cases = [
    ['1.2', 'Sürüm 1.2.3 biçiminde olmalı.'],
    ['v1.2.3', 'Sürüm 1.2.3 biçiminde olmalı.'],
    ['1.10.0', 'Son sürümden (1.4.0) yüksek olamaz.'],
    ['1.4.0 ', undefined],
  ] as const
  for (const [typed, error] of cases) {
    await user.clear(field)
    await user.type(field, typed)
    expect(screen.queryByRole('alert')?.textContent).toBe(error)
    expect(send.disabled).toBe(Boolean(error))
  }

  const confirm = async () => {
    await user.type(await screen.findByRole('textbox', { name: /Gerekçe/ }), 'Güvenlik')
    await user.click(screen.getByTestId('staff-confirm'))
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  }
  await user.keyboard('{Enter}')
  await screen.findByRole('dialog', { name: 'En düşük sürümü 1.4.0 yap' })
  await confirm()
  expect(field.value).toBe('')
  await user.click(screen.getByRole('button', { name: 'Sunucu ayarına dön' }))
  await screen.findByRole('dialog', { name: 'En düşük sürümü sunucu ayarına (1.0.0) döndür' })
  await confirm()
  expect(post.mock.calls.map(([, body]) => body)).toEqual([
    { version: '1.4.0', reason: 'Güvenlik' },
    { version: null, reason: 'Güvenlik' },
  ])
})
