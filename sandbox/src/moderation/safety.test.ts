// @vitest-environment node
import { expect, test } from 'vitest'
import { sandbox } from '../testPlatform'
import { Visitor } from '../visitor'

test('a wave of joins raises one alarm and closes the doors, until a manager opens them', async () => {
  const owner = await Visitor.signIn(sandbox.url, 'deniz')
  const founded = await owner.call<{ id: string; channels: { id: string; type: string }[] }>('POST', '/communities', {
    name: 'Yeni Ev',
  })
  const { id, channels } = founded.body
  const hall = channels.find(({ type }) => type === 'TEXT')!
  const invite = await owner.call<{ code: string }>('POST', `/channels/${hall.id}/invites`, {})
  const arrive = async (login: string) => {
    const visitor = await Visitor.signIn(sandbox.url, login)
    return (await visitor.call('POST', `/invites/${invite.body.code}/accept`)).status
  }
  const guard = (change: object) => owner.call('PATCH', `/communities/${id}/safety`, change)

  await guard({ raidJoinThreshold: 3, raidAutoPause: true })
  const arrivals: number[] = []
  for (const login of ['ece', 'baran', 'zeynep', 'can', 'emre']) arrivals.push(await arrive(login))
  expect(arrivals).toEqual([200, 200, 200, 200, 403])
  expect((await owner.call('POST', `/channels/${hall.id}/invites`, {})).status).toBe(403)

  await guard({ invitesPausedUntil: null })
  expect(await arrive('emre')).toBe(200)
  await owner.settle()
  expect(owner.events('RAID_ALERT')).toMatchObject([{ communityId: id, joinsLastMinute: 4, threshold: 3 }])
})
