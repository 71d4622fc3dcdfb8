/** What the rest of the application may use of communities. Screens are loaded through the lazy tables. */
export { CommunityGrid } from './discover/CommunityGrid'
