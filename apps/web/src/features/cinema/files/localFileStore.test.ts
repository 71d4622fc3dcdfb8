/*
 * Drives the local file store through picking films and subtitles, and checks its state, the
 * reports sent to the API and the object URLs still in use. Video elements are replaced by plain
 * objects whose events the tests fire by hand, so a test decides when each length check ends and
 * in which order. Digests are really computed, which is why tests wait with settled before they
 * answer a probe.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cinemaApi, type ReadyReport } from '../api'
import { fileFingerprint } from './filmFile'
import { useLocalFileStore } from './localFileStore'

const MIB = 1024 * 1024
const store = useLocalFileStore.getState

/** The video elements that measure a film's length; the test answers for them. */
let probes: { duration: number; readyState: number; onloadedmetadata: () => void; onerror: () => void }[] = []
let reports: [string, ReadyReport][] = []
/**
 * Object URLs created and not yet released; a test finds leaks by looking at what is left.
 */
let addresses: Set<string>

/**
 * Waits in real time, because the digest finishes outside the test's control.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20))
const film = (name: string) => new File([name], name)
/**
 * The values must be set before the event fires: the check accepts a length only if it is finite,
 * above zero and readyState is above 0.
 */
const found = (index: number, seconds = 60) => {
  const probe = probes[index]!
  Object.assign(probe, { duration: seconds, readyState: 1 })
  probe.onloadedmetadata()
}

beforeEach(() => {
  probes = []
  reports = []
  addresses = new Set()
  let count = 0
  vi.spyOn(URL, 'createObjectURL').mockImplementation(() => {
    count += 1
    addresses.add(`blob:${count}`)
    return `blob:${count}`
  })
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation((url) => void addresses.delete(url))
  vi.spyOn(cinemaApi, 'ready').mockImplementation(async (salonId, report) => void reports.push([salonId, report]))
  // Starts like a video without metadata. It offers just the two methods that the clean-up in
  // probeFileDuration calls.
  const createProbe = () => {
    const probe = { removeAttribute: () => {}, load: () => {}, duration: Number.NaN, readyState: 0 }
    probes.push(probe as unknown as (typeof probes)[number])
    return probe
  }
  // Every element created during a test becomes a probe, so the index in probes is the order of
  // creation.
  vi.spyOn(document, 'createElement').mockImplementation(createProbe as unknown as typeof document.createElement)
})

afterEach(() => store().reset())

test('a film is checked, and the others learn its length and digest but not its name', async () => {
  void store().pickFile('1', film('gizli.mp4'))
  expect(store().file).toEqual({ kind: 'checking', name: 'gizli.mp4' })
  await settled()
  found(0, 90.5)
  await vi.waitFor(() => expect(store().file.kind).toBe('ready'))
  // The file's content is its own name, hence 9 bytes; 90.5 seconds become 90_500 ms.
  const fingerprint = { durationMs: 90_500, sizeBytes: 9, sampleHash: expect.stringMatching(/^[0-9a-f]{64}$/) }
  expect(store().file).toEqual({ kind: 'ready', name: 'gizli.mp4', url: 'blob:1', durationMs: 90_500, fingerprint })
  expect(reports).toEqual([
    ['1', { readyState: 'loading' }],
    ['1', { readyState: 'ready', fingerprint, subtitleLabel: null }],
  ])
  expect(JSON.stringify(reports)).not.toContain('gizli')
})

test('of two films the later one counts, however long its check takes', async () => {
  void store().pickFile('1', film('slow'))
  await settled()
  void store().pickFile('1', film('later'))
  await settled()
  found(1)
  await vi.waitFor(() => expect(store().file.kind).toBe('ready'))
  // The first film's check ends last. It must neither replace the later film nor leave its address
  // behind.
  found(0)
  await settled()
  expect(store().file).toMatchObject({ kind: 'ready', name: 'later' })
  expect([...addresses]).toEqual(['blob:2'])
})

test('a check that ends in another salon changes nothing there', async () => {
  void store().pickFile('1', film('one'))
  void store().pickFile('1', film('broken'))
  await settled()
  // Both checks are still open when the salon changes. Their failures must not show up as an error
  // in salon 2 or be reported for it.
  store().reset('2')
  for (const probe of probes) probe.onerror()
  await settled()
  expect([store().salonId, store().file, addresses.size]).toEqual(['2', { kind: 'none' }, 0])
  expect(reports.every(([salonId]) => salonId === '1')).toBe(true)
})

test('a film is kept for people who come back to the same salon, and its address is released for another', async () => {
  void store().pickFile('1', film('one'))
  await settled()
  found(0)
  await settled()
  // The same salon id keeps the film; a reset without an id lets it go and revokes its address.
  store().reset('1')
  expect(store().file.kind).toBe('ready')
  store().reset()
  expect([store().file.kind, addresses.size]).toEqual(['none', 0])
})

test('only the player reports a format as unknown', async () => {
  void store().pickFile('1', film('odd'))
  await settled()
  probes[0]?.onerror()
  await settled()
  expect(store().file).toEqual({ kind: 'error', name: 'odd', error: 'unsupported' })
  // As on a page without a secure connection.
  vi.stubGlobal('crypto', {})
  // Without crypto.subtle the digest fails, so the film ends as unreadable although its probe has
  // reported nothing.
  void store().pickFile('1', film('fine'))
  await settled()
  vi.unstubAllGlobals()
  expect(store().file).toMatchObject({ error: 'unreadable' })
  expect(reports.at(-1)).toEqual(['1', { readyState: 'waiting' }])
})

test('large films are distinguished by their beginning and end', async () => {
  const bytes = (size: number, marks: number[]) => {
    const content = new Uint8Array(size)
    for (const mark of marks) content[mark] = 1
    return fileFingerprint(new Blob([content]))
  }
  // Ten bytes more than the two samples of 2 MiB cover. The gap runs from 2 MiB up to 2 MiB + 10,
  // and the mark at 2 MiB + 5 falls into it, so it leaves the digest unchanged.
  const large = 4 * MIB + 10
  const middle = 2 * MIB + 5
  expect(await bytes(large, [middle])).toBe(await bytes(large, []))
  expect(await bytes(large, [large - 1])).not.toBe(await bytes(large, []))
  // At exactly 4 MiB the whole file is hashed, so the same mark counts.
  expect(await bytes(4 * MIB, [middle])).not.toBe(await bytes(4 * MIB, []))
})

test('subtitles are read in both encodings, and a file without any changes nothing', async () => {
  const line = new TextEncoder().encode('00:01 --> 00:02\n')
  // The byte 0xde followed by 0x69 is not valid UTF-8; in the Turkish Windows encoding it is the
  // letter Ş.
  const turkish = new File([line, Uint8Array.of(0xde, 0x69, 0x6d, 0x64, 0x69)], 'eski.srt')
  expect(await store().pickSubtitles(turkish)).toBe(true)
  expect(store().cues?.[0]?.text).toBe('Şimdi')
  // The offset is limited: 12 seconds become 10.
  store().setOffset(12_000)
  expect(store().offsetMs).toBe(10_000)
  // A file without cues is refused, and the subtitles loaded before stay.
  expect(await store().pickSubtitles(film('film.mp4'))).toBe(false)
  expect(store().subtitleName).toBe('eski.srt')
  // This one is UTF-8. New subtitles also set the offset back to 0, since the old one was tuned to
  // another file.
  expect(await store().pickSubtitles(new File([line, 'Şimdi'], 'yeni.srt'))).toBe(true)
  expect([store().cues?.[0]?.text, store().offsetMs]).toEqual(['Şimdi', 0])
})
