/*
 * Walks through the setup from the password to the backup codes, then tries to dismiss them with
 * an immediate click and with Escape. The answer to the code is held back by hand, so the test can
 * also look at the moment when the codes are still on their way.
 */
import { screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { blockIfDirty } from '../../../shell/parts/unsaved'
import { openApp } from '../../../shell/testApp'
import { TwoFactorSetup } from './TwoFactorSetup'

test('neither quick fingers nor the back button remove the backup codes, which are shown only once', async () => {
  // On a busy machine, quick fingers would be slow ones.
  vi.useFakeTimers({ toFake: ['Date'] })
  await ensureNamespaces(['settings'])
  // Replaced on the next line by the resolve function, as a Promise runs its executor at once.
  let show = (_: { backupCodes: string[] }) => {}
  const answer = new Promise<{ backupCodes: string[] }>((resolve) => (show = resolve))
  vi.spyOn(api, 'post').mockResolvedValueOnce({ secret: 'S', qrDataUrl: 'data:,' }).mockReturnValueOnce(answer)
  // Every get rejects; the codes must appear all the same.
  vi.spyOn(api, 'get').mockRejectedValue(new Error())
  const onClose = vi.fn()
  await openApp(<TwoFactorSetup username="ada" isOn={false} onClose={onClose} />)
  await userEvent.type(screen.getByLabelText('Mevcut şifre'), 'parola{Enter}')
  await userEvent.type(await screen.findByLabelText('Kod'), '123456{Enter}')
  expect(blockIfDirty()).toBe(true)
  show({ backupCodes: ['aaaa-1111'] })
  await screen.findByText('aaaa-1111')
  // Date stands still, so this click counts as following the change at once.
  await userEvent.click(screen.getByRole('button', { name: 'Tamam' }))
  await userEvent.keyboard('{Escape}')
  expect(onClose).not.toHaveBeenCalled()
  expect(blockIfDirty()).toBe(true)
})
