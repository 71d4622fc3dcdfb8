import { expect, test } from 'vitest'
import { buildCsp } from './contentPolicy'

test('in production the page reaches its servers and secure ones, and runs no code but its own', () => {
  expect(buildCsp('https://api.example/v1', 'wss://gate.example/gateway')).toBe(
    [
      "default-src 'self'",
      "script-src 'self' 'wasm-unsafe-eval'",
      "worker-src 'self' blob:",
      "style-src 'self' 'unsafe-inline'",
      "img-src 'self' data: blob: https: https://api.example",
      "media-src 'self' data: blob: https: https://api.example",
      "font-src 'self' data:",
      "connect-src 'self' https://api.example wss://gate.example https: wss:",
      'frame-src https:',
      "manifest-src 'self'",
      "object-src 'none'",
      "base-uri 'none'",
      "form-action 'none'",
      "frame-ancestors 'none'",
    ].join('; '),
  )
})

test('a local platform also allows this computer’s addresses, and each source is listed once', () => {
  const policy = buildCsp('http://localhost:4600', 'ws://localhost:4600/gateway', [
    'https://x.example/a',
    'https://x.example',
  ])
  const sources = (name: string) => policy.split('; ').find((directive) => directive.startsWith(name))
  expect(sources('frame-src')).toBe('frame-src https: http://localhost:* http://127.0.0.1:*')
  expect(sources('connect-src')).toMatch(/ws:\/\/127\.0\.0\.1:\* https:\/\/x\.example$/)
})
