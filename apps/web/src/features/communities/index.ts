/** What the rest of the application may use of communities. Screens arrive through the lazy tables. */
export { CommunityGrid } from './discover/CommunityGrid'
