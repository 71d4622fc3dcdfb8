export function HomePage() {
  return <main className="qv-panel qv-panel--content qv-main">home</main>
}
