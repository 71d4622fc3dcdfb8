import type { StaffPage } from '@kelva/contract/staff/governance'
import { screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, test, vi } from 'vitest'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { useStaffPages } from './queries'
import { StaffList } from './StaffList'

function Names() {
  const query = useStaffPages<StaffPage<string>>({ queryKey: ['staff', 'names'], path: '/staff/names' })
  return (
    <StaffList query={query} empty="nobody">
      {(names) =>
        names.map((name) => (
          <button type="button" key={name}>
            {name}
          </button>
        ))
      }
    </StaffList>
  )
}

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))

test('a next page that fails is reported at the end of the list, and removes nothing', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValueOnce({ items: ['Ada'], next: '1' } as never)
  get.mockRejectedValueOnce(new ApiError(403, 'MISSING_PERMISSIONS', ''))
  get.mockResolvedValue({ items: ['Can'], next: null } as never)
  await openApp(<Names />)
  await userEvent.click(await screen.findByRole('button', { name: 'Daha fazla' }))
  const again = await screen.findByRole('button', { name: 'Tekrar dene' })
  expect(screen.getAllByRole('button')).toEqual([screen.getByText('Ada'), again])
  await userEvent.click(again)
  expect(await screen.findByText('Can')).toBeTruthy()
  expect(screen.getAllByRole('button')).toEqual([screen.getByText('Ada'), screen.getByText('Can')])
})
