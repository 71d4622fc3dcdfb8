/** The entrances to the cinema; conversations and rooms load them through `core/frame/shellModules`. */
export { WatchedSection } from '../watched/WatchedSection'
export { CinemaHeaderButton } from './CinemaHeaderButton'
export { CinemaStrip } from './CinemaStrip'
