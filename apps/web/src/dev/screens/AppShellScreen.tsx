export function AppShellScreen() {
  return null
}
