import { useSearchParams } from 'react-router'
import { QrApprovePage } from './QrApprovePage'
import { QrDesktopPage } from './QrDesktopPage'

/** Two screens behind one address: the code that a desktop shows, and what the device that read it sees. */
export function QrPage() {
  const qrId = useSearchParams()[0].get('id')
  return qrId ? <QrApprovePage qrId={qrId} /> : <QrDesktopPage />
}
