/** The page's own global scope, before its code runs: the bridge's objects, and the permissions that the host gives. */
// biome-ignore lint/correctness/noUnusedVariables: called by the text behind this one
function preparePage() {
  const bridge = crossing('page', 'bridge')
  let computer
  bridge.hear('computer', ({ permissions, capture }) => {
    computer ??= { mayUse: bridge.unpack(permissions), capture: bridge.unpack(capture) }
  })
  bridge.hear('offers', (offers) => {
    for (const { name, api } of offers) {
      if (!Object.hasOwn(window, name)) Object.defineProperty(window, name, { value: bridge.unpack(api) })
    }
  })
  bridge.say('ready')

  // A browser without a screen takes every page for the one in front.
  let isFocused = true
  document.hasFocus = () => isFocused
  bridge.hear('focus', (now) => {
    if (now === isFocused) return
    isFocused = now
    dispatchEvent(new FocusEvent(now ? 'focus' : 'blur'))
  })

  // The host's scheme does not support service workers.
  navigator.serviceWorker.register = async () => {
    throw new TypeError('The URL protocol of the current origin is not supported')
  }

  const refuse = () => {
    throw new DOMException('Permission denied', 'NotAllowedError')
  }
  const { mediaDevices, clipboard } = navigator
  const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices)
  mediaDevices.getUserMedia = async (wanted) => {
    const mediaTypes = ['audio', 'video'].filter((kind) => wanted?.[kind])
    return (await computer.mayUse('media', { mediaTypes })) ? getUserMedia(wanted) : refuse()
  }
  const readText = clipboard.readText.bind(clipboard)
  clipboard.readText = async () => ((await computer.mayUse('clipboard-read', {})) ? readText() : refuse())
  Notification.requestPermission = async () => ((await computer.mayUse('notifications', {})) ? 'granted' : 'denied')

  /** The picture says which source it is, so that a test can tell. */
  mediaDevices.getDisplayMedia = async ({ video = true, audio = false } = {}) => {
    const granted = await computer.capture({ video: Boolean(video), audio: Boolean(audio) })
    if (!granted) return refuse()
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 })
    const pen = canvas.getContext('2d')
    const draw = () => {
      pen.fillStyle = `hsl(${(Date.now() / 20) % 360} 60% 40%)`
      pen.fillRect(0, 0, canvas.width, canvas.height)
      pen.fillStyle = 'white'
      pen.fillText(granted.name, 20, 40)
    }
    draw()
    const stream = canvas.captureStream(15)
    const [picture] = stream.getVideoTracks()
    Object.defineProperty(picture, 'label', { value: granted.name })
    const timer = setInterval(() => (picture.readyState === 'ended' ? clearInterval(timer) : draw()), 100)
    if (granted.audio) {
      const sound = new AudioContext()
      const output = sound.createMediaStreamDestination()
      const tone = new OscillatorNode(sound)
      tone.connect(output)
      tone.start()
      stream.addTrack(output.stream.getAudioTracks()[0])
    }
    return stream
  }
}
