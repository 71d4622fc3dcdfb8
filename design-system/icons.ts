/** The icon table: data only, since pages without React draw from it too. */

/** One drawing step on the 24 by 24 grid, stroked in the text colour unless it is a filled circle. */
export type IconShape =
  | string
  | { d: string; transform: string }
  | { cx: number; cy: number; r: number; filled?: boolean }
  | { x: number; y: number; width: number; height: number; rx: number }

const iconDot = (cx: number, cy: number, r = 1.15): IconShape => ({ cx, cy, r, filled: true })
const circle = (cx: number, cy: number, r: number): IconShape => ({ cx, cy, r })
const box = (x: number, y: number, width: number, height: number, rx: number): IconShape => ({
  x,
  y,
  width,
  height,
  rx,
})

/** A closed outline whose vertices lie round a centre at x 12, each at the angle and radius of its index. */
function polygon(count: number, centreY: number, radius: (k: number) => number, turn = 0): string {
  const vertices = Array.from({ length: count }, (_, k) => {
    const angle = (k * 2 * Math.PI) / count - Math.PI / 2 + turn
    const x = 12 + radius(k) * Math.cos(angle)
    const y = centreY + radius(k) * Math.sin(angle)
    return `${x.toFixed(2)} ${y.toFixed(2)}`
  })
  return `M${vertices.join('L')}Z`
}

// Eight teeth of four vertices each; the half turn of a vertex makes their tops flat.
const gearOutline = () => polygon(32, 12, (k) => (k % 4 < 2 ? 9.2 : 7.1), Math.PI / 32)
const starOutline = (points: number, outer: number, inner: number, centreY = 12) =>
  polygon(points * 2, centreY, (k) => (k % 2 ? inner : outer))

const OFF_SLASH = 'M4.5 4.5L19.5 19.5'
const RING = circle(12, 12, 8.5)
const SPEECH_BUBBLE =
  'M6.5 4.5h11a3 3 0 0 1 3 3v6a3 3 0 0 1-3 3H12l-4.25 3.5a.5.5 0 0 1-.82-.39V16.5H6.5a3 3 0 0 1-3-3v-6a3 3 0 0 1 3-3Z'
const BELL = [
  'M6.5 10a5.5 5.5 0 0 1 11 0c0 4.25 1.75 5.75 1.75 5.75a.5.5 0 0 1-.35.85H5.1a.5.5 0 0 1-.35-.85S6.5 14.25 6.5 10Z',
  'M10 19.5a2.25 2.25 0 0 0 4 0',
]
const MICROPHONE = [box(9, 3.5, 6, 11, 3), 'M5.75 11.5a6.25 6.25 0 0 0 12.5 0', 'M12 17.75V20.5']
const HEADPHONES = ['M5 13.5V12a7 7 0 0 1 14 0v1.5', box(3.75, 13.5, 4, 6, 1.75), box(16.25, 13.5, 4, 6, 1.75)]
const CAMERA = [
  box(3.25, 6.5, 12, 11, 2.75),
  'M15.25 10.75l4.35-2.65a.75.75 0 0 1 1.15.64v6.52a.75.75 0 0 1-1.15.64l-4.35-2.65',
]
const SPEAKER_BODY =
  'M4.25 9.75h2.9L11 6.4a.75.75 0 0 1 1.25.56v10.08A.75.75 0 0 1 11 17.6l-3.85-3.35h-2.9a.75.75 0 0 1-.75-.75v-3a.75.75 0 0 1 .75-.75Z'
const NEAR_WAVE = 'M15.25 9.5a3.6 3.6 0 0 1 0 5'
const FAR_WAVE = 'M17.75 7a7.1 7.1 0 0 1 0 10'
const HANDSET =
  'M8.2 4.5H6.25A1.75 1.75 0 0 0 4.5 6.4 14.2 14.2 0 0 0 17.6 19.5a1.75 1.75 0 0 0 1.9-1.75V15.8a1.25 1.25 0 0 0-.95-1.2l-2.9-.75a1.25 1.25 0 0 0-1.25.4l-.85 1a11 11 0 0 1-4.8-4.8l1-.85a1.25 1.25 0 0 0 .4-1.25L9.4 5.45A1.25 1.25 0 0 0 8.2 4.5Z'
const SHIELD =
  'M12 3.5l6.4 2.4a1.25 1.25 0 0 1 .85 1.2v4.4c0 4.3-2.7 7.4-7.25 9-4.55-1.6-7.25-4.7-7.25-9V7.1a1.25 1.25 0 0 1 .85-1.2Z'
const PIN = ['M8.75 4h6.5', 'M9.75 4v5.5L7 13v1.5h10V13l-2.75-3.5V4', 'M12 14.5v6']
const HEAD_AND_SHOULDERS = [circle(12, 8.25, 3.75), 'M4.75 20c0-3.6 3.2-6 7.25-6s7.25 2.4 7.25 6']
const SMILEY = [RING, iconDot(9, 10), iconDot(15, 10), 'M8.5 14.25a4.4 4.4 0 0 0 7 0']
const TRAY = 'M4.5 14.5v3A2.5 2.5 0 0 0 7 20h10a2.5 2.5 0 0 0 2.5-2.5v-3'
const THREE_TILES = [box(4, 4, 6.5, 6.5, 1.75), box(13.5, 4, 6.5, 6.5, 1.75), box(4, 13.5, 6.5, 6.5, 1.75)]

const TABLE = {
  // Shell and navigation
  home: [
    'M4 11L12 4.25 20 11',
    'M5.75 9.5V18a2 2 0 0 0 2 2h8.5a2 2 0 0 0 2-2V9.5',
    'M9.75 20v-4.5a1 1 0 0 1 1-1h2.5a1 1 0 0 1 1 1V20',
  ],
  friends: [
    circle(9, 8, 3.25),
    'M3 19.5c0-3.3 2.7-5.75 6-5.75s6 2.45 6 5.75',
    'M15.5 5a3.25 3.25 0 0 1 0 6.1',
    'M17.25 14.1c2.25.7 3.75 2.7 3.75 5.4',
  ],
  messages: [SPEECH_BUBBLE],
  chat: [SPEECH_BUBBLE, 'M8 9h8', 'M8 12.25h5'],
  communities: [...THREE_TILES, circle(16.75, 16.75, 3.25)],
  discover: [RING, 'M15.5 8.5l-1.9 5.1-5.1 1.9 1.9-5.1Z'],
  plus: ['M12 5L12 19', 'M5 12L19 12'],
  'add-community': [box(4, 4, 16, 16, 4.5), 'M12 8.5v7', 'M8.5 12h7'],
  search: [circle(11, 11, 6.5), 'M16 16L20 20'],
  bell: BELL,
  'bell-off': [...BELL, OFF_SLASH],
  inbox: [
    'M4 13.5l2.3-7.1A2 2 0 0 1 8.2 5h7.6a2 2 0 0 1 1.9 1.4l2.3 7.1V17a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2Z',
    'M4 13.5h4.25a1 1 0 0 1 .9.55l.45.9a1 1 0 0 0 .9.55h3a1 1 0 0 0 .9-.55l.45-.9a1 1 0 0 1 .9-.55H20',
  ],
  help: [RING, 'M9.75 9.5a2.3 2.3 0 1 1 3.4 2.05c-.7.4-1.15.95-1.15 1.7v.25', iconDot(12, 16.8)],
  settings: [gearOutline(), circle(12, 12, 2.75)],
  sliders: [
    'M4 8.5h8.75',
    'M17.25 8.5H20',
    circle(15, 8.5, 2.25),
    'M4 15.5h2.75',
    'M11.25 15.5H20',
    circle(9, 15.5, 2.25),
  ],
  more: [iconDot(6, 12, 1.4), iconDot(12, 12, 1.4), iconDot(18, 12, 1.4)],
  'more-v': [iconDot(12, 6, 1.4), iconDot(12, 12, 1.4), iconDot(12, 18, 1.4)],
  close: ['M6.5 6.5L17.5 17.5', 'M17.5 6.5L6.5 17.5'],
  back: ['M14.5 6l-6 6 6 6'],
  forward: ['M9.5 6l6 6-6 6'],
  'chevron-down': ['M6.5 9.5L12 15l5.5-5.5'],
  'chevron-right': ['M9.5 6.5L15 12l-5.5 5.5'],
  'chevron-up': ['M6.5 14.5L12 9l5.5 5.5'],
  menu: ['M4.5 7h15', 'M4.5 12h15', 'M4.5 17h15'],

  // Voice and media
  mic: MICROPHONE,
  'mic-off': [...MICROPHONE, OFF_SLASH],
  headphones: HEADPHONES,
  deafen: [...HEADPHONES, OFF_SLASH],
  camera: CAMERA,
  'camera-off': [...CAMERA, OFF_SLASH],
  'screen-share': [box(3.5, 4.5, 17, 12, 2.5), 'M8.5 20h7', 'M12 13.25v-5.5', 'M9.5 10.25l2.5-2.5 2.5 2.5'],
  stream: [
    iconDot(12, 12, 1.75),
    'M8.6 15.4a4.8 4.8 0 0 1 0-6.8',
    'M15.4 8.6a4.8 4.8 0 0 1 0 6.8',
    'M5.9 18.1a8.6 8.6 0 0 1 0-12.2',
    'M18.1 5.9a8.6 8.6 0 0 1 0 12.2',
  ],
  phone: [HANDSET],
  'leave-call': [{ d: HANDSET, transform: 'rotate(135 12 12)' }],
  speaker: [SPEAKER_BODY, NEAR_WAVE, FAR_WAVE],
  'speaker-off': [SPEAKER_BODY, 'M15.75 9.75l4.5 4.5', 'M20.25 9.75l-4.5 4.5'],
  noise: ['M3 12h2.25l2-4.5 3 10 3-12.5 2.75 10 1.75-3H21'],
  connection: ['M5 18.5V16', 'M9.65 18.5V13', 'M14.3 18.5v-9', 'M19 18.5V6'],
  wifi: ['M5 10.5a10 10 0 0 1 14 0', 'M8 13.9a5.7 5.7 0 0 1 8 0', iconDot(12, 17.25, 1.4)],

  // Channels and community
  'text-channel': ['M9.75 4.5l-2 15', 'M16.25 4.5l-2 15', 'M4.75 9.25h15', 'M4.25 14.75h15'],
  'voice-channel': [SPEAKER_BODY, NEAR_WAVE],
  forum: [
    'M5.75 4.25h8.5a2.25 2.25 0 0 1 2.25 2.25v4a2.25 2.25 0 0 1-2.25 2.25H9.5l-3.25 2.5v-2.5h-.5a2.25 2.25 0 0 1-2.25-2.25v-4a2.25 2.25 0 0 1 2.25-2.25Z',
    'M19 9.4a2.25 2.25 0 0 1 1.5 2.1v3.75a2.25 2.25 0 0 1-2.25 2.25h-.5V20l-3.25-2.5h-3a2.25 2.25 0 0 1-1.9-1.05',
  ],
  announcement: [
    'M4.5 10.25v3.5a1 1 0 0 0 1 1h2l10.1 3.65a.75.75 0 0 0 1-.7V6.3a.75.75 0 0 0-1-.7L7.5 9.25h-2a1 1 0 0 0-1 1Z',
    'M8.25 15l.95 3.65a1.4 1.4 0 0 0 2.75-.35l-.05-1.95',
    'M21 10.75v2.5',
  ],
  stage: [box(9.25, 3.25, 5.5, 9, 2.75), 'M6.5 10.25a5.5 5.5 0 0 0 11 0', 'M12 15.75v4.5', 'M6.5 20.25h11'],
  category: [
    'M3.75 7.25a2 2 0 0 1 2-2h3.6a2 2 0 0 1 1.45.62l1.2 1.26a2 2 0 0 0 1.45.62h4.8a2 2 0 0 1 2 2v6.75a2.25 2.25 0 0 1-2.25 2.25H6a2.25 2.25 0 0 1-2.25-2.25Z',
  ],
  lock: [box(5, 10.5, 14, 9.5, 2.5), 'M8 10.5V8a4 4 0 0 1 8 0v2.5', 'M12 14.25v2'],
  'private-channel': [
    'M9 4.5L7.25 18.5',
    'M15.5 4.5l-.65 5.25',
    'M4.5 9h14.25',
    'M4 14.25h6.5',
    box(13.5, 14.75, 7, 5.5, 1.5),
    'M15.25 14.75v-1.4a1.75 1.75 0 0 1 3.5 0v1.4',
  ],
  thread: ['M6 4.5v7.25a4 4 0 0 0 4 4h8.75', 'M15 11.75l4 4-4 4'],
  members: [
    circle(12, 8.25, 2.9),
    'M6.75 18.75c0-3 2.3-5.1 5.25-5.1s5.25 2.1 5.25 5.1',
    'M6.6 11.3a2.3 2.3 0 1 1 .8-4.2',
    'M3 16.5c0-1.9 1.15-3.3 2.9-3.75',
    'M17.4 11.3a2.3 2.3 0 1 0-.8-4.2',
    'M21 16.5c0-1.9-1.15-3.3-2.9-3.75',
  ],
  invite: [circle(9.5, 8, 3.25), 'M3.5 19.25c0-3.2 2.65-5.5 6-5.5s6 2.3 6 5.5', 'M18.5 8v5.5', 'M15.75 10.75h5.5'],
  roles: [
    'M4.25 5.75v5.4a2 2 0 0 0 .6 1.4l6.6 6.6a2 2 0 0 0 2.8 0l4.9-4.9a2 2 0 0 0 0-2.8l-6.6-6.6a2 2 0 0 0-1.4-.6h-5.4a1.5 1.5 0 0 0-1.5 1.5Z',
    circle(8.5, 8.5, 1.25),
  ],
  permissions: [SHIELD, 'M9 10h6', 'M9 13.25h4'],
  shield: [SHIELD],
  moderator: [SHIELD, 'M9 11.9l2.1 2.1 3.9-4.2'],
  admin: [SHIELD, 'M12 7.75L15.25 9v2.6c0 2-1.2 3.5-3.25 4.4-2.05-.9-3.25-2.4-3.25-4.4V9Z'],
  owner: ['M4.5 8L8 11l4-5.5L16 11l3.5-3-1.4 8.25H5.9Z', 'M6 19.5h12'],
  verified: [starOutline(10, 9, 7.4), 'M8.75 12.25L11 14.5 15.25 10'],
  bot: [box(4.5, 8, 15, 11, 3), 'M12 8V5.5', iconDot(12, 4.25), iconDot(9, 12.75), iconDot(15, 12.75), 'M10 16h4'],
  premium: ['M7.5 4.75h9l4 5L12 20 3.5 9.75Z', 'M3.5 9.75h17', 'M10.5 4.75L9 9.75 12 20l3-10.25-1.5-5'],
  zel: [
    'M12 3c3.9 2.5 5.75 5.6 5.75 9s-1.85 6.5-5.75 9c-3.9-2.5-5.75-5.6-5.75-9S8.1 5.5 12 3Z',
    'M12 9.25L14 12l-2 2.75L10 12Z',
  ],

  // Messages and content
  emoji: SMILEY,
  gif: [
    box(3.25, 5.5, 17.5, 13, 3),
    'M9.6 10.35a2.2 2.2 0 1 0 .15 2.9V12.2H8.5',
    'M12.4 9.75v4.5',
    'M15 14.25v-4.5h2.75',
    'M15 12.1h2.25',
  ],
  sticker: [
    'M13.5 20H7a3 3 0 0 1-3-3V7a3 3 0 0 1 3-3h10a3 3 0 0 1 3 3v6.5Z',
    'M13.5 20v-3.5a3 3 0 0 1 3-3H20',
    iconDot(9, 9),
    iconDot(15, 9),
    'M8.25 12.4a3.9 3.9 0 0 0 4.25 1.6',
  ],
  apps: [...THREE_TILES, 'M16.75 13.75v6', 'M13.75 16.75h6'],
  upload: ['M12 15V4.5', 'M7.75 8.5L12 4.25l4.25 4.25', TRAY],
  download: ['M12 4.25V15', 'M7.75 11L12 15.25 16.25 11', TRAY],
  gift: [
    box(4, 9, 16, 4, 1),
    'M5.5 13v5.5A1.5 1.5 0 0 0 7 20h10a1.5 1.5 0 0 0 1.5-1.5V13',
    'M12 9v11',
    'M12 9C9.5 9 7 8.25 7 6.25c0-2.5 4-2.75 5 2.75 1-5.5 5-5.25 5-2.75C17 8.25 14.5 9 12 9Z',
  ],
  reaction: [
    'M13.57 5.95a7.5 7.5 0 1 0 4.67 5.11',
    iconDot(8.5, 11.5),
    iconDot(13.5, 11.5),
    'M8 15.1a3.9 3.9 0 0 0 6 0',
    'M18.5 3v5',
    'M16 5.5h5',
  ],
  reply: ['M9.5 5.75l-5 5 5 5', 'M4.5 10.75h9a6 6 0 0 1 6 6v1.5'],
  edit: ['M15.6 4.9a2.05 2.05 0 0 1 2.9 0l.6.6a2.05 2.05 0 0 1 0 2.9L8.6 18.9l-4.35.85.85-4.35Z', 'M13.5 7l3.5 3.5'],
  delete: [
    'M4.75 6.75h14.5',
    'M9 6.75V5.5A1.5 1.5 0 0 1 10.5 4h3A1.5 1.5 0 0 1 15 5.5v1.25',
    'M6.5 6.75l.75 11.4A2 2 0 0 0 9.25 20h5.5a2 2 0 0 0 2-1.85l.75-11.4',
    'M10.25 10.75v5',
    'M13.75 10.75v5',
  ],
  pin: PIN,
  unpin: [...PIN, OFF_SLASH],
  copy: [
    box(8.5, 8.5, 11.5, 11.5, 2.5),
    'M5.5 15.5A1.5 1.5 0 0 1 4 14V6.5A2.5 2.5 0 0 1 6.5 4H14a1.5 1.5 0 0 1 1.5 1.5',
  ],
  mention: [circle(12, 12, 3.5), 'M15.5 8.5v4.75a2.5 2.5 0 0 0 5 0V12a8.5 8.5 0 1 0-3.4 6.8'],
  block: [RING, 'M6 6l12 12'],
  report: ['M5.5 20.5V4.25', 'M5.5 5h11.6a.6.6 0 0 1 .5.93L15.5 9.5l2.1 3.57a.6.6 0 0 1-.5.93H5.5'],
  profile: HEAD_AND_SHOULDERS,
  activity: ['M3 12.5h4L9.75 5l4.5 14L17 12.5h4'],
  gamepad: [
    'M7.75 7h8.5a4.75 4.75 0 0 1 4.7 4.1l.6 4.3a2.35 2.35 0 0 1-4.2 1.7L15.5 15h-7l-1.85 2.1a2.35 2.35 0 0 1-4.2-1.7l.6-4.3A4.75 4.75 0 0 1 7.75 7Z',
    'M8 9.5v3',
    'M6.5 11h3',
    iconDot(15, 12.1),
    iconDot(16.9, 9.9),
  ],
  music: [
    circle(7, 17.25, 2.5),
    circle(16.75, 15.5, 2.5),
    'M9.5 17.25V6.9a1 1 0 0 1 .8-1l7.75-1.55a1 1 0 0 1 1.2 1V15.5',
    'M9.5 9.75l9.75-2',
  ],
  link: [
    'M10 13.75a3.9 3.9 0 0 0 5.75.25l2.6-2.6a3.9 3.9 0 0 0-5.5-5.5l-1.3 1.3',
    'M14 10.25a3.9 3.9 0 0 0-5.75-.25l-2.6 2.6a3.9 3.9 0 0 0 5.5 5.5l1.3-1.3',
  ],
  external: [
    'M19 13.5V17a2.5 2.5 0 0 1-2.5 2.5H7A2.5 2.5 0 0 1 4.5 17V7.5A2.5 2.5 0 0 1 7 5h3.5',
    'M14.5 4.5h5v5',
    'M19.5 4.5l-8 8',
  ],
  calendar: [box(4, 5.5, 16, 14.5, 3), 'M4 10h16', 'M8.25 3.5v4', 'M15.75 3.5v4'],
  clock: [RING, 'M12 7.25V12l3.25 2'],
  file: [
    'M13.5 3.75H8A2.25 2.25 0 0 0 5.75 6v12A2.25 2.25 0 0 0 8 20.25h8A2.25 2.25 0 0 0 18.25 18V8.5Z',
    'M13.5 3.75V7A1.5 1.5 0 0 0 15 8.5h3.25',
  ],
  image: [
    box(3.75, 4.75, 16.5, 14.5, 3),
    circle(8.5, 9.25, 1.5),
    'M4.25 16.75l3.9-3.6a1.5 1.5 0 0 1 2 0l2.1 1.9 2.6-2.55a1.5 1.5 0 0 1 2.1 0l3.05 3',
  ],
  video: [
    box(3.5, 5.5, 17, 13, 3),
    'M10.25 9.4v5.2a.4.4 0 0 0 .61.34l4.2-2.6a.4.4 0 0 0 0-.68l-4.2-2.6a.4.4 0 0 0-.61.34Z',
  ],
  voice: ['M4 10.75v2.5', 'M7.2 8v8', 'M10.4 4.75v14.5', 'M13.6 9v6', 'M16.8 6.5v11', 'M20 10.5v3'],
  code: ['M8 7.5L3.75 12 8 16.5', 'M16 7.5l4.25 4.5L16 16.5', 'M13.5 5.5l-3 13'],
  poll: [box(4, 4.5, 16, 3.5, 1.25), box(4, 10.25, 9, 3.5, 1.25), box(4, 16, 12.5, 3.5, 1.25)],
  save: ['M6.5 6a2 2 0 0 1 2-2h7a2 2 0 0 1 2 2v13.1a.6.6 0 0 1-.95.48L12 16.25l-4.55 3.33a.6.6 0 0 1-.95-.48Z'],
  share: [
    circle(6.5, 12, 2.5),
    circle(17, 6.25, 2.5),
    circle(17, 17.75, 2.5),
    'M8.7 10.8l6.1-3.35',
    'M8.7 13.2l6.1 3.35',
  ],
  star: [starOutline(5, 8.5, 3.9, 12.6)],
  filter: ['M4.5 7h15', 'M7.5 12h9', 'M10.5 17h3'],
  grid: [...THREE_TILES, box(13.5, 13.5, 6.5, 6.5, 1.75)],
  list: ['M9 6.5h11', 'M9 12h11', 'M9 17.5h11', iconDot(4.75, 6.5), iconDot(4.75, 12), iconDot(4.75, 17.5)],
  check: ['M5 12.5L9.5 17 19 7.5'],
  info: [RING, 'M12 11.25v5', iconDot(12, 8)],
  warning: [
    'M10.4 4.75a1.85 1.85 0 0 1 3.2 0l6.9 12a1.85 1.85 0 0 1-1.6 2.75H5.1a1.85 1.85 0 0 1-1.6-2.75Z',
    'M12 9.25v4',
    iconDot(12, 16.25),
  ],

  // Windows and display
  fullscreen: [
    'M8.5 4.5H6A1.5 1.5 0 0 0 4.5 6v2.5',
    'M15.5 4.5H18A1.5 1.5 0 0 1 19.5 6v2.5',
    'M19.5 15.5V18a1.5 1.5 0 0 1-1.5 1.5h-2.5',
    'M8.5 19.5H6A1.5 1.5 0 0 1 4.5 18v-2.5',
  ],
  popout: [box(3.5, 5, 17, 14, 3), box(11.25, 11.25, 6.25, 4.75, 1.25)],
  flame: [
    'M12.5 3.5c.5 3.5 5.75 5.25 5.75 10.5a6.25 6.25 0 0 1-12.5 0c0-2.4 1.1-4.1 2.5-5.25.1 1.5.75 2.5 1.75 3 .25-3.5 1-6 2.5-8.25Z',
  ],
  trophy: [
    'M7.5 4.5h9v5.25a4.5 4.5 0 0 1-9 0Z',
    'M7.5 6h-3v1.25a3.5 3.5 0 0 0 3.25 3.45',
    'M16.5 6h3v1.25a3.5 3.5 0 0 1-3.25 3.45',
    'M12 14.25v5.5',
    'M8.25 19.75h7.5',
  ],
  film: [box(4, 4.5, 16, 15, 2.5), 'M8 4.5v15', 'M16 4.5v15', 'M4 9.5h4', 'M4 14.5h4', 'M16 9.5h4', 'M16 14.5h4'],
  play: ['M7.5 5.9v12.2a1 1 0 0 0 1.52.85l9.9-6.1a1 1 0 0 0 0-1.7l-9.9-6.1A1 1 0 0 0 7.5 5.9Z'],
  pause: [box(6.5, 5, 3.75, 14, 1.25), box(13.75, 5, 3.75, 14, 1.25)],
  globe: [RING, 'M3.5 12h17', 'M12 3.5c2.4 2.5 3.5 5.3 3.5 8.5s-1.1 6-3.5 8.5c-2.4-2.5-3.5-5.3-3.5-8.5s1.1-6 3.5-8.5Z'],
  smartphone: [box(7, 3, 10, 18, 2.5), 'M11 17.75h2'],
  monitor: [box(3.5, 4.5, 17, 11.5, 2.5), 'M12 16v4', 'M8.5 20h7'],
  keyboard: [
    box(3, 6, 18, 12, 2.75),
    iconDot(7, 10),
    iconDot(10.35, 10),
    iconDot(13.65, 10),
    iconDot(17, 10),
    'M8.5 14.25h7',
  ],
  palette: [
    'M12 3.75a8.25 8.25 0 1 0 0 16.5c1.4 0 2-.85 2-1.75 0-1.25-.9-1.5-.9-2.6 0-1 .8-1.65 1.9-1.65h2.1a3.15 3.15 0 0 0 3.15-3.2C20.25 7 16.6 3.75 12 3.75Z',
    iconDot(8, 10.75),
    iconDot(11.25, 7.5),
    iconDot(15.75, 9),
  ],
  eye: ['M2.75 12S6 5.75 12 5.75 21.25 12 21.25 12 18 18.25 12 18.25 2.75 12 2.75 12Z', circle(12, 12, 2.75)],
  moon: ['M19.75 14.2A8.25 8.25 0 1 1 9.8 4.25a7.25 7.25 0 0 0 9.95 9.95Z'],
  sun: [
    circle(12, 12, 3.75),
    'M12 3v2',
    'M12 19v2',
    'M3 12h2',
    'M19 12h2',
    'M5.65 5.65l1.4 1.4',
    'M16.95 16.95l1.4 1.4',
    'M5.65 18.35l1.4-1.4',
    'M16.95 7.05l1.4-1.4',
  ],
  refresh: [
    'M19.5 5.25V9.5h-4.25',
    'M19 9.5A7.5 7.5 0 0 0 5.25 8.75',
    'M4.5 18.75V14.5h4.25',
    'M5 14.5a7.5 7.5 0 0 0 13.75.75',
  ],
  logout: ['M13.5 4.5H17A2.5 2.5 0 0 1 19.5 7v10a2.5 2.5 0 0 1-2.5 2.5h-3.5', 'M4.5 12H14', 'M8 8.25L4.25 12 8 15.75'],
  minimize: ['M5.5 12h13'],
  maximize: [box(5.5, 5.5, 13, 13, 2.5)],
  sparkle: [
    'M10 4.5c.75 4.4 2.1 5.75 6.5 6.5-4.4.75-5.75 2.1-6.5 6.5-.75-4.4-2.1-5.75-6.5-6.5 4.4-.75 5.75-2.1 6.5-6.5Z',
    'M17.75 14.5c.35 2 .95 2.6 2.95 2.95-2 .35-2.6.95-2.95 2.95-.35-2-.95-2.6-2.95-2.95 2-.35 2.6-.95 2.95-2.95Z',
  ],
  'panel-right': [box(3.5, 5, 17, 14, 3), 'M14.75 5v14'],
  'arrow-down': ['M12 5v14', 'M6.5 13.5L12 19l5.5-5.5'],
  'arrow-up': ['M12 19V5', 'M6.5 10.5L12 5l5.5 5.5'],

  // Formatting
  bold: ['M7.5 5h5a3.25 3.25 0 0 1 0 6.5h-5Z', 'M7.5 11.5h6a3.5 3.5 0 0 1 0 7h-6Z'],
  italic: ['M10.5 5h6', 'M7.5 19h6', 'M13.75 5l-3.5 14'],
  strike: [
    'M4.5 12h15',
    'M16.25 8.25c-.5-1.85-2.05-3-4.25-3-2.4 0-4.1 1.2-4.1 3.1 0 .65.2 1.2.55 1.65',
    'M7.5 15.5c.4 2 2.1 3.25 4.6 3.25 2.6 0 4.25-1.25 4.25-3.25 0-.45-.1-.85-.25-1.2',
  ],
  quote: ['M5 6v12', 'M9.5 9h10', 'M9.5 15h7'],
  send: [
    'M4.6 5.3L19.4 11.54a.5.5 0 0 1 0 .92L4.6 18.7a.5.5 0 0 1-.68-.6L5.75 12 3.92 5.9a.5.5 0 0 1 .68-.6Z',
    'M5.75 12H12',
  ],
  location: ['M12 21s-6.75-5.9-6.75-11a6.75 6.75 0 0 1 13.5 0c0 5.1-6.75 11-6.75 11Z', circle(12, 10, 2.5)],
} as const satisfies Record<string, readonly IconShape[]>

export type IconName = keyof typeof TABLE

export const ICON_PATHS: Readonly<Record<IconName, readonly IconShape[]>> = TABLE

export const ICON_NAMES = Object.keys(TABLE) as IconName[]

/** The shapes of an icon, or nothing for a name that is not in the table. Names may come from a server. */
export const findIcon = (name: string): readonly IconShape[] | undefined =>
  Object.hasOwn(ICON_PATHS, name) ? ICON_PATHS[name as IconName] : undefined
