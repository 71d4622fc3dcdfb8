/** Draws the voice room in its small window. All texts come with the view. */
import type { OverlayPerson, OverlayState } from '@kelva/shared/desktopBridge'
import { ICON_PATHS, type IconName, type IconShape } from '@kelva/ui/icons'
import type { OverlayBridge, OverlayCommand, OverlayView } from '../overlayView'
import { pickOverlayPeople } from './overlayPeople'

/**
 * Stays undefined where the page is opened without the host; the page then subscribes to nothing
 * and its buttons do nothing.
 */
const bridge = (window as { kelvaOverlay?: OverlayBridge }).kelvaOverlay

const byId = (id: string) => document.getElementById(id)!

function make(tag: string, className: string, ...children: (Node | string)[]): HTMLElement {
  const element = document.createElement(tag)
  element.className = className
  element.append(...children)
  return element
}

/**
 * Fills an element only when what it shows has changed. Views come many times a second while people talk: pictures and
 * tooltips would blink, and a button that is replaced under the mouse is never clicked.
 */
function fill(element: HTMLElement, shown: string, content: () => Node[]) {
  // The key has to cover everything that `content` draws: whatever is left out of it can change
  // without the element being redrawn.
  if (element.dataset.shown === shown) return
  element.dataset.shown = shown
  element.replaceChildren(...content())
}

// ── Icons ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const svg = (tag: string, attributes: object) => {
  // Without the SVG namespace the browser would create unknown HTML elements and draw nothing.
  const element = document.createElementNS('http://www.w3.org/2000/svg', tag)
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value))
  return element
}

/**
 * The checks go from the most specific form to the rest: bare path data, a path with its own
 * attributes, a rectangle, and otherwise a circle. `filled` is taken out because it is no SVG
 * attribute; it becomes a fill without an outline.
 */
function drawShape(shape: IconShape): SVGElement {
  if (typeof shape === 'string') return svg('path', { d: shape })
  if ('d' in shape) return svg('path', shape)
  if ('width' in shape) return svg('rect', shape)
  const { filled, ...circle } = shape
  return svg('circle', { ...circle, ...(filled && { fill: 'currentColor', stroke: 'none' }) })
}

function icon(name: IconName, size = 14): HTMLElement {
  const drawing = svg('svg', {
    viewBox: '0 0 24 24',
    width: size,
    height: size,
    fill: 'none',
    stroke: 'currentColor',
    'stroke-width': 1.75,
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
  })
  drawing.append(...ICON_PATHS[name].map(drawShape))
  const holder = make('span', 'qv-icon', drawing)
  holder.setAttribute('aria-hidden', 'true')
  return holder
}

// ── People ─────────────────────────────────────────────────────────────────────────────────────────────────────────

function initials({ initials, color }: OverlayPerson): HTMLElement {
  const element = make('span', 'qv-initials', initials)
  element.classList.toggle('is-tinted', color !== null)
  if (color) element.style.setProperty('--qv-tint', color)
  return element
}

/**
 * Gives the picture if there is one, and otherwise the initials, which also take over when the
 * picture fails to load. The key that `fill` stored stays the same then, so a broken picture is
 * not requested again with the next view.
 */
function face(person: OverlayPerson): HTMLElement {
  if (!person.avatar) return initials(person)
  const picture = document.createElement('img')
  picture.alt = ''
  picture.decoding = 'async'
  picture.referrerPolicy = 'no-referrer'
  // Set before `src`, so that the handler is in place when loading begins.
  picture.onerror = () => picture.replaceWith(initials(person))
  picture.src = person.avatar
  return picture
}

function mark(name: IconName, label: string): HTMLElement {
  const element = make('span', 'ovl-off', icon(name))
  element.title = label
  return element
}

/**
 * `rowOf` finds these three parts by their position, so their order here and there must agree.
 */
const newRow = () =>
  make(
    'li',
    'qv-vuser ovl-person',
    make('span', 'qv-avatar', make('span', 'qv-avatar-img')),
    make('span', 'qv-truncate'),
    make('span', 'ovl-marks'),
  )

/**
 * One row for each person, kept between views: `fill` remembers on the elements what they show,
 * which helps only if the same elements are used again.
 */
const rows = new Map<string, HTMLElement>()

/**
 * Updates a person's row in place, or makes it first. Speaking changes most often and only toggles
 * classes; it is in none of the keys, so it never causes a picture or a name to be replaced.
 */
function rowOf(person: OverlayPerson, labels: OverlayState['labels']): HTMLElement {
  const row = rows.get(person.id) ?? newRow()
  rows.set(person.id, row)
  const [avatar, name, marks] = row.children as unknown as [HTMLElement, HTMLElement, HTMLElement]
  row.classList.toggle('is-speaking', person.speaking)
  row.classList.toggle('is-self', person.self)
  avatar.classList.toggle('is-speaking', person.speaking)

  const look = JSON.stringify([person.avatar, person.initials, person.color])
  fill(avatar.firstElementChild as HTMLElement, look, () => [face(person)])
  fill(name, person.name, () => [new Text(person.name)])

  const { streaming = '', muted = '', deafened = '' } = labels
  // The labels are part of the key, so new texts redraw the marks too. Someone who is only muted
  // gives [false, "Muted", false]; with a missing label the "" still differs from false.
  const signs = JSON.stringify([person.streaming && streaming, person.muted && muted, person.deafened && deafened])
  fill(marks, signs, () => [
    ...(person.streaming ? [make('span', 'qv-badge qv-badge--live', streaming)] : []),
    ...(person.muted ? [mark('mic-off', muted)] : []),
    ...(person.deafened ? [mark('deafen', deafened)] : []),
  ])
  return row
}

/**
 * Brings each listed row up to date first, then replaces the list itself only if the people, their
 * order or the closing line differ. With 12 people, 10 are listed and `leftOut` is 2, so a label
 * "{n} more" becomes "2 more".
 */
function drawPeople({ people, labels }: OverlayState, speakingOnly: boolean) {
  const { listed, leftOut } = pickOverlayPeople(people, speakingOnly)
  const list = listed.map((person) => rowOf(person, labels))
  const more = leftOut > 0 ? (labels.more ?? '').replace('{n}', String(leftOut)) : ''
  fill(byId('people'), JSON.stringify([listed.map(({ id }) => id), more]), () =>
    more ? [...list, make('li', 'ovl-more', more)] : list,
  )
  // Compares with everybody in the room, not with those listed: a person who falls silent while
  // only speakers are shown keeps the row, and with it the loaded picture.
  const present = new Set(people.map(({ id }) => id))
  for (const id of rows.keys()) if (!present.has(id)) rows.delete(id)

  byId('quiet').textContent = labels.quiet ?? ''
  // The note appears only when the filter for speakers leaves nobody to list.
  byId('quiet').hidden = !speakingOnly || listed.length > 0
}

// ── Buttons ────────────────────────────────────────────────────────────────────────────────────────────────────────

function name(button: HTMLElement, label = '') {
  button.title = label
  button.setAttribute('aria-label', label)
}

function addButton(command: OverlayCommand, picture: IconName): HTMLElement {
  const button = make('button', 'qv-ibtn qv-ibtn--sm', icon(picture, 16)) as HTMLButtonElement
  button.type = 'button'
  // A click only sends the command. The button's look changes when a view with the new state
  // arrives.
  button.onclick = () => bridge?.command(command)
  byId('controls').append(button)
  return button
}

/**
 * Buttons appear in the order of these calls. They are added while the module loads, so the page
 * must already contain `controls`.
 */
const buttons = {
  mute: addButton('toggleMute', 'mic-off'),
  deafen: addButton('toggleDeafen', 'deafen'),
  open: addButton('open', 'popout'),
  leave: addButton('leave', 'leave-call'),
}
buttons.leave.classList.add('is-danger')
byId('hide').append(icon('close'))
byId('hide').onclick = () => bridge?.command('hide')

function drawButtons({ muted, deafened, labels }: OverlayState) {
  for (const [button, isOn] of [
    [buttons.mute, muted],
    [buttons.deafen, deafened],
  ] as const) {
    button.classList.toggle('is-active', isOn)
    button.classList.toggle('is-danger', isOn)
  }
  // The label says what a click will do, so a muted person reads "unmute".
  name(buttons.mute, muted ? labels.unmute : labels.mute)
  name(buttons.deafen, deafened ? labels.undeafen : labels.deafen)
  name(buttons.open, labels.open)
  name(buttons.leave, labels.leave)
  name(byId('hide'), labels.hide)
  // A view without a label for hiding takes the button away.
  byId('hide').hidden = !labels.hide
}

// ── The panel ──────────────────────────────────────────────────────────────────────────────────────────────────────

let toldHeight = 0
/**
 * Called after each view and whenever the body changes its size. Fractions are rounded up so that
 * the last line is not cut off: 120.2 becomes 121.
 */
function reportHeight() {
  const height = Math.ceil(byId('panel').getBoundingClientRect().height)
  // A hidden panel measures 0. Skipping a height already told also keeps the host's resizing from
  // setting off another report.
  if (height === 0 || height === toldHeight) return
  toldHeight = height
  bridge?.resize(height)
}

function renderOverlay({ state, speakingOnly }: OverlayView) {
  byId('channel').textContent = state.channel
  byId('place').textContent = state.place
  byId('place').hidden = !state.place
  drawPeople(state, speakingOnly)
  drawButtons(state)
  // Shown before the measurement below, which would otherwise find a height of 0.
  byId('panel').hidden = false
  requestAnimationFrame(reportHeight)
}

if (bridge) {
  // Subscribing tells the host that views may come, so it happens last, when the buttons and
  // `toldHeight` exist.
  bridge.onView(renderOverlay)
  new ResizeObserver(reportHeight).observe(document.body)
}
