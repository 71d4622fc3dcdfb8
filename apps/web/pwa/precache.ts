/** The files that the service worker caches at its installation, to have something to show without a network. */
export const OFFLINE_URL = '/offline.html'

export const PRECACHE: readonly string[] = [
  OFFLINE_URL,
  '/offline.js',
  '/manifest.webmanifest',
  '/favicon.ico',
  '/favicon-32x32.png',
  '/icons/icon-192.png',
  '/icons/maskable-192.png',
  '/icons/apple-touch-icon.png',
  '/icons/kelva-symbol-128.png',
  '/icons/badge-128.png',
]
