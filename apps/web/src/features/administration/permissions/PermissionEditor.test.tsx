/*
 * Checks the editor's masks in both modes and the number of permissions offered per channel type.
 * The tests keep the mask in a variable that `onChange` overwrites, and do not render again with
 * it, so each one looks at the result of a single change.
 */
import { permissionMask } from '@kelva/contract/permissions'
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test } from 'vitest'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { overwritableFlags } from './overwritableFlags'
import { PermissionEditor } from './PermissionEditor'

beforeAll(() => ensureNamespaces(['community', 'communitySettings']))

test('clearing reaches what the search hides, and leaves what the user may not change', async () => {
  // Bit 60 has to survive the clearing, just like the locked permission.
  let mask = permissionMask('BAN_MEMBERS', 'CONNECT', 'HOST_CINEMA') | (1n << 60n)
  render(
    <PermissionEditor
      mode="role"
      value={mask}
      onChange={(value) => {
        mask = value
      }}
      canEdit={(name) => name !== 'BAN_MEMBERS'}
      lockedHint="(Kilitli.)"
    />,
  )
  const search = screen.getByRole('searchbox')
  await userEvent.type(search, 'YASAKLA')
  const ban = screen.getByRole<HTMLButtonElement>('switch')
  // The hint for a locked permission is part of the text that describes its switch, so screen
  // readers get it too.
  expect([ban.disabled, screen.getByText(/\(Kilitli\.\)$/).id]).toEqual([true, ban.getAttribute('aria-describedby')])
  await userEvent.click(screen.getByRole('button', { name: 'İzinleri temizle' }))
  // The search shows just the locked permission, yet the two hidden ones are cleared.
  expect(mask).toBe(permissionMask('BAN_MEMBERS') | (1n << 60n))

  // Typed behind the earlier text, which makes a query that matches nothing.
  await userEvent.type(search, '?')
  expect(screen.getByText('Aramanla eşleşen izin yok.')).toBeTruthy()
  await userEvent.clear(search)
  expect(screen.getAllByRole('switch')).toHaveLength(44)
})

test('what a channel both allows and denies counts as allowed, until neither is left', async () => {
  const connect = permissionMask('CONNECT')
  // CONNECT is in both masks and SPEAK in `deny` alone.
  let overwrite = { allow: connect, deny: connect | permissionMask('SPEAK') }
  render(
    <PermissionEditor
      mode="overwrite"
      names={['CONNECT', 'SPEAK']}
      {...overwrite}
      onChange={(value) => {
        overwrite = value
      }}
    />,
  )
  const states = screen.getAllByRole<HTMLButtonElement>('radio', { checked: true }).map((one) => one.dataset.v)
  expect(states).toEqual(['allow', 'deny'])
  await userEvent.click(screen.getAllByRole('radio', { name: 'Varsayılan' })[0]!)
  // Going back to the default takes CONNECT out of both masks at once and leaves SPEAK denied.
  expect(overwrite).toEqual({ allow: 0n, deny: permissionMask('SPEAK') })
})

test('channels offer the permissions that have a meaning there, and categories all of them', () => {
  expect((['CATEGORY', 'STAGE', 'FORUM'] as const).map((type) => overwritableFlags(type).length)).toEqual([34, 19, 20])
})
