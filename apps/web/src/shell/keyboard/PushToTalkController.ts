import {
  isEditableEventTarget,
  isOnlyForTalking,
  isTypingKeyBinding,
  keybindCapture,
  keybindFromEvent,
  matchesPushToTalk,
  mouseButtonKey,
  pushToTalkMainKey,
} from '../../core/frame/keybinds'

interface PushToTalkOptions {
  /** The keys of the binding as they are now. */
  keys: () => readonly string[] | null
  /** How long the microphone stays open after the key went up. */
  releaseDelayMs: () => number
  /** Called on every real change, and on nothing else. */
  onChange: (isTalking: boolean) => void
}

/** Follows the push-to-talk key, wherever it is pressed: in the page, on the mouse or in front of another application. */
export class PushToTalkController {
  private isTalking = false
  private isHeld = false
  /** The key or button that went down. Its release counts, also when the binding has changed meanwhile. */
  private heldKey: string | null = null
  /** The host reports the key down while the page may not have the keyboard. */
  private isHeldOutside = false
  private releaseTimer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly options: PushToTalkOptions) {}

  handleKeyDown(event: KeyboardEvent): void {
    const keys = this.options.keys()
    if (keybindCapture.active || !keys?.length || !matchesPushToTalk(keys, event)) return
    if (isTypingKeyBinding(keys) && isEditableEventTarget(event)) return
    if (isOnlyForTalking(keys, event)) event.preventDefault()
    if (event.repeat && this.isHeld) return
    this.heldKey = this.mainKey()
    this.press()
  }

  /** Letting go of a modifier alone changes nothing, except for one. */
  handleKeyUp(event: KeyboardEvent): void {
    if (!this.isHeld) return
    const released = pushToTalkMainKey(keybindFromEvent(event) ?? [])
    // macOS reports no releases while Meta is down, so Meta's own ends the talking. A key still held soon repeats.
    if (event.key === 'Meta' || (released && released === (this.heldKey ?? this.mainKey()))) this.release()
  }

  /** Returns whether the button is the one that talks. */
  handleMouse(button: number, isDown: boolean): boolean {
    const key = mouseButtonKey(button)
    if (!key || (key !== this.mainKey() && key !== this.heldKey)) return false
    if (isDown && !keybindCapture.active) {
      this.heldKey = key
      this.press()
    } else if (this.isHeld) this.release()
    return true
  }

  /** Outside the window the page would not see the key being released. */
  handleBlur(): void {
    if (!this.isHeldOutside && (this.isHeld || this.isTalking)) this.release(true)
  }

  pressExternal(): void {
    this.isHeldOutside = true
    this.press()
  }

  releaseExternal(): void {
    this.isHeldOutside = false
    if (this.isHeld || this.isTalking) this.release()
  }

  /** Starts to listen. The returned function ends it, and the talking with it. */
  attach(page: Window = window): () => void {
    const onKeyDown = (event: KeyboardEvent) => this.handleKeyDown(event)
    const onKeyUp = (event: KeyboardEvent) => this.handleKeyUp(event)
    // Left to the browser, a side button would lead to the page before.
    const onMouse = (event: MouseEvent) => {
      if (this.handleMouse(event.button, event.type === 'mousedown')) event.preventDefault()
    }
    const onBlur = () => this.handleBlur()
    const onVisibility = () => {
      if (page.document.hidden) this.handleBlur()
    }
    page.addEventListener('keydown', onKeyDown, true)
    page.addEventListener('keyup', onKeyUp, true)
    page.addEventListener('mousedown', onMouse, true)
    page.addEventListener('mouseup', onMouse, true)
    page.addEventListener('blur', onBlur)
    page.document.addEventListener('visibilitychange', onVisibility)
    return () => {
      page.removeEventListener('keydown', onKeyDown, true)
      page.removeEventListener('keyup', onKeyUp, true)
      page.removeEventListener('mousedown', onMouse, true)
      page.removeEventListener('mouseup', onMouse, true)
      page.removeEventListener('blur', onBlur)
      page.document.removeEventListener('visibilitychange', onVisibility)
      this.handleBlur()
    }
  }

  press(): void {
    this.isHeld = true
    clearTimeout(this.releaseTimer)
    if (this.isTalking) return
    this.isTalking = true
    this.options.onChange(true)
  }

  release(immediately = false): void {
    this.isHeld = false
    this.heldKey = null
    clearTimeout(this.releaseTimer)
    const delay = immediately ? 0 : Math.max(0, this.options.releaseDelayMs())
    if (delay === 0) this.fallSilent()
    else this.releaseTimer = setTimeout(() => this.fallSilent(), delay)
  }

  private fallSilent(): void {
    if (!this.isTalking || this.isHeld) return
    this.isTalking = false
    this.options.onChange(false)
  }

  private mainKey(): string | null {
    return pushToTalkMainKey(this.options.keys() ?? [])
  }
}
