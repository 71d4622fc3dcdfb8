import type { MessageDraft, ServerMessage } from '@kelva/contract/records'
import { expect, test, vi } from 'vitest'
import { CHANNEL, ME, serverMessage, serverMessages } from '../../../core/messages/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import * as requests from './api'
import { useMessageStore } from './messageStore'

vi.mock('./api')

/**
 * A conversation under a network that cuts, delays and reorders: whatever happens, the window shows the server's state,
 * and every written message is there once the network is good again. One seed is one run, so a failure repeats.
 */
const RUNS = 300
const STEPS = 60

const store = () => useMessageStore.getState()
const nextTurn = () => new Promise((resolve) => setImmediate(resolve))

/** Only for a moment: as long as the connection holds, a message that fails too often is passed by the next. */
function reconnect() {
  useGatewayStore.setState({ connection: 'connected' })
  useGatewayStore.setState({ connection: 'reconnecting' })
}

function randomFrom(seed: number) {
  let state = seed * 2_654_435_761 + 1
  return (below: number) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * below)
  }
}

/** A server whose requests and events move only when the test says so. */
function createServer() {
  let messages = serverMessages(1, 130)
  let lastNumber = 130
  const events: (() => void)[] = []
  const steps: ((cut: boolean) => void)[] = []
  const copy = <Value>(value: Value): Value => structuredClone(value)

  /** A request reaches the server in one step and its answer the client in another; either can be cut. */
  function request<Answer>(work: () => Answer): Promise<Answer> {
    return new Promise((resolve, reject) => {
      const cutOff = () => reject(new ApiError(0, 'NETWORK', ''))
      steps.push((cut) => {
        if (cut) return cutOff()
        let answer: Answer
        try {
          answer = copy(work())
        } catch (error) {
          steps.push((lost) => (lost ? cutOff() : reject(error)))
          return
        }
        steps.push((lost) => (lost ? cutOff() : resolve(answer)))
      })
    })
  }

  function find(id: string): ServerMessage {
    const message = messages.find((candidate) => candidate.id === id)
    if (!message) throw new ApiError(404, 'UNKNOWN_MESSAGE', '')
    return message
  }

  const server = {
    /** The nonces of every message that ever arrived, in their order, including deleted ones. */
    nonces: new Set<string>(),
    events,
    steps,
    messages: () => messages,
    create(fields: Partial<ServerMessage>) {
      const known = messages.find((message) => fields.nonce && message.nonce === fields.nonce)
      if (known) return known
      const message = serverMessage(++lastNumber, fields)
      messages = [...messages, message]
      if (message.nonce) server.nonces.add(message.nonce)
      const sent = copy(message)
      events.push(() => store().applyCreate(sent))
      return message
    },
    edit(id: string, content: string) {
      const message = find(id)
      Object.assign(message, { content, editedAt: `edit ${events.length} ${content}` })
      const patch = { id, channelId: CHANNEL, content, editedAt: message.editedAt }
      events.push(() => store().applyUpdate(patch))
      return message
    },
    remove(id: string) {
      find(id)
      messages = messages.filter((message) => message.id !== id)
      events.push(() => store().applyDelete({ id, channelId: CHANNEL }, false))
    },
    page({ around, before, after }: requests.PagePosition) {
      if (before) return messages.filter((message) => message.id < before).slice(-50)
      if (after) return messages.filter((message) => message.id > after).slice(0, 50)
      if (!around) return messages.slice(-50)
      const upTo = messages.filter((message) => message.id <= around).slice(-25)
      return [...upTo, ...messages.filter((message) => message.id > around).slice(0, 25)]
    },
  }

  const client = vi.mocked(requests)
  client.fetchMessages.mockImplementation((_, position = {}) => request(() => server.page(position)))
  client.createMessage.mockImplementation((_, { content, nonce }: MessageDraft) =>
    request(() => server.create({ content, nonce, author: ME })),
  )
  client.editMessage.mockImplementation((_, id, content) => request(() => server.edit(id, content)))
  client.deleteMessage.mockImplementation((_, id) => request(() => server.remove(id)))
  return server
}

test('both sides see one conversation, whatever the network does', async () => {
  store().show(CHANNEL)
  for (let seed = 1; seed <= RUNS; seed++) {
    const random = randomFrom(seed)
    const server = createServer()
    const written: string[] = []
    const withdrawn = new Set<string>()
    store().reset()
    store().onReady('session', ME.id)
    void store().loadLatest(CHANNEL)

    const ownMessage = () => {
      const own = store().channels[CHANNEL]?.items.filter((item) => item.author?.id === ME.id && !item.local) ?? []
      return own[random(own.length)]?.id
    }
    const ignore = () => {}
    const actions = [
      () => {
        const content = `yazı ${written.length}`
        written.push(content)
        const body = { content, nonce: `${seed} ${content}` }
        void store().send({ channelId: CHANNEL, communityId: null, author: ME, body }).catch(ignore)
      },
      () => {
        const id = ownMessage()
        if (id)
          void store()
            .edit(CHANNEL, id, `düzenleme ${random(1000)}`)
            .catch(ignore)
      },
      () => {
        const id = ownMessage()
        if (id) void store().remove(CHANNEL, id, { tombstone: false }).catch(ignore)
      },
      () => void store().loadAround(CHANNEL, serverMessage(1 + random(130)).id),
      () => void store().loadLatest(CHANNEL),
      () => void store().loadBefore(CHANNEL),
      () => void store().loadAfter(CHANNEL),
      () => void store().loadAfter(CHANNEL),
      () => void server.create({ content: `öteki ${random(1000)}` }),
      () => server.remove(server.messages()[random(server.messages().length)]!.id),
      () => {
        const unsent = store().channels[CHANNEL]?.items.findLast((item) => item.local)
        if (!unsent || random(2)) return
        withdrawn.add(unsent.key)
        store().discard(CHANNEL, unsent.key)
      },
      () => {
        // A new gateway session: undelivered events of the old one are lost.
        server.events.length = 0
        reconnect()
        store().onReady(`session ${random(1e9)}`, ME.id)
        void store().loadLatest(CHANNEL)
      },
    ]
    const advance = (cuts: boolean) => {
      const { steps, events } = server
      if (events.length > 0 && random(2)) events.shift()!()
      else if (steps.length > 0) steps.splice(random(steps.length), 1)[0]!(cuts && random(4) === 0)
    }

    for (let step = 0; step < STEPS; step++) {
      if (random(3) === 0) actions[random(actions.length)]!()
      else advance(true)
      await nextTurn()
    }
    const settle = async () => {
      while (server.steps.length + server.events.length > 0) {
        advance(false)
        await nextTurn()
      }
    }
    await settle()
    if (!store().channels[CHANNEL]?.isCurrent) void store().loadLatest(CHANNEL)
    await settle()
    while (store().channels[CHANNEL]!.hasMoreAfter) {
      void store().loadAfter(CHANNEL)
      await settle()
    }
    reconnect()
    await nextTurn()
    await settle()

    const { items, loadingBefore, loadingAfter } = store().channels[CHANNEL]!
    const confirmed = items.filter((item) => !item.local).map(({ id, content }) => `${id} ${content}`)
    const expected = server.messages().map(({ id, content }) => `${id} ${content}`)
    expect(confirmed, `run ${seed}`).toEqual(expected.slice(-confirmed.length || expected.length))
    expect([loadingBefore, loadingAfter], `run ${seed}`).toEqual([false, false])

    const unsent = [...items, ...(store().outbox[CHANNEL] ?? [])].filter((item) => item.local)
    expect(unsent, `run ${seed}`).toEqual([])
    const isWanted = (nonce: string | null | undefined) => !withdrawn.has(nonce ?? '')
    expect(
      server.messages().every(({ nonce }) => isWanted(nonce)),
      `run ${seed}`,
    ).toBe(true)
    const nonces = written.map((content) => `${seed} ${content}`)
    expect([...server.nonces].filter(isWanted), `run ${seed}`).toEqual(nonces.filter(isWanted))
  }
})
