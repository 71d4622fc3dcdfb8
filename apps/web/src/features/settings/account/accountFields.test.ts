import { expect, test } from 'vitest'
import { accountChanges, validateAccountFields } from './accountChanges'
import { backupCodesText } from './backupCodesFile'

test.each([
  ['a name in capitals is a change to its small letters', { username: ' Deniz.A ' }, { username: 'deniz.a' }],
  ['the dot of a capital İ does not stay', { username: 'İNCİ' }, { username: 'inci' }],
  ['the same name typed again is none', { username: 'DENIZ ' }, {}],
  ['the same address in other letters is none', { email: 'deniz@posta.example' }, {}],
  ['both fields', { username: 'd.a', email: 'Yeni@posta.example' }, { username: 'd.a', email: 'yeni@posta.example' }],
])('%s', (_, edits, changes) => {
  expect(accountChanges({ username: 'deniz', email: 'Deniz@Posta.example' }, edits)).toEqual(changes)
})

test('each field is checked in the form that the server will read', () => {
  expect(validateAccountFields({ username: ' Denİz ', email: ' Dİ@Posta.example ' })).toEqual({})
  expect(validateAccountFields({ username: 'deniz..a', email: 'd@posta' })).toEqual({
    username: 'usernameInvalid',
    email: 'emailInvalid',
  })
})

test('the file of backup codes names its owner and ends after the last code', () => {
  expect(backupCodesText('deniz', ['a1', 'b2'])).toBe('KELVA yedek kodları — @deniz\n\na1\nb2\n')
})
