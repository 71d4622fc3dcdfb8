import { expect, test } from 'vitest'
import { addresses } from './addresses'

const build = (env: object) => () => (addresses().configResolved as (config: object) => void)({ env })

test.each([
  ['VITE_API_URL', 'api.kelva.example', 'http://127.0.0.1:4600/'],
  ['VITE_API_URL', 'https://kelva.example/api/', 'https://kelva.example'],
  ['VITE_GATEWAY_URL', 'https://kelva.example/gateway', 'wss://kelva.example/gateway'],
  ['VITE_SITE_URL', '', 'https://www.kelva.example'],
])('a build does not begin with a wrong %s', (name, wrong, right) => {
  expect(build({ [name]: wrong })).toThrow(name)
  expect(build({ [name]: right })).not.toThrow()
  expect(build({})).not.toThrow()
})
