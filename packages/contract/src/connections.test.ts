import { expect, test } from 'vitest'
import { type ConnectionProvider, isConnectionUrlAllowed } from './connections'

test.each<[ConnectionProvider, string, boolean]>([
  ['github', 'https://github.com/deniz', true],
  ['github', 'https://GIST.GitHub.com/deniz', true],
  ['github', 'https://notgithub.com/deniz', false],
  ['github', 'https://github.com.example.org/deniz', false],
  ['github', 'https://deniz@github.com/', false],
  ['github', 'https://github.com:secret@example.org/', false],
  ['github', 'http://github.com/deniz', false],
  ['github', 'github.com/deniz', false],
  ['youtube', 'https://youtu.be/abc', true],
  ['steam', 'https://store.steampowered.com/app/1', true],
  ['website', 'https://deniz.example', true],
  ['website', 'https://localhost/', false],
  ['website', 'javascript:alert(1)', false],
])('an account of %s may lead to %s: %s', (provider, url, allowed) => {
  expect(isConnectionUrlAllowed(provider, url)).toBe(allowed)
})
