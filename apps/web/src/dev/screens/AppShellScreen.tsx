/*
 * Draws a static reference page inside the same frame that the other sample screens use: rail,
 * channel sidebar, main panel and member list, with the specification marks laid over them. The
 * panel goes through the surface layers, breakpoints, status marks and rail item states. Its rows
 * come from the lists in `fixtures`, while headings and explanations are written in place. There
 * is no state here, so a change to a fixture list is enough to change its table or strip. The card
 * stylesheet is imported directly because the cards are plain elements that carry the `qv-card`
 * class.
 */
import { Avatar, PresenceDot, RailItem, Topbar } from '@kelva/ui'
import '@kelva/ui/components/Card/Card.css'
import type { ReactNode } from 'react'
import { SAMPLE_COMMUNITIES, sampleCommunity } from '../sample/communities'
import { SAMPLE_CHANNEL_TOPIC } from '../sample/messages'
import { people } from '../sample/people'
import { BREAKPOINT_NOTES, RAIL_ITEM_STATES, STATUS_NOTES, SURFACE_LEVELS } from './fixtures'
import { ScreenChannelSidebar } from './ScreenChannelSidebar'
import { ScreenFrame, ScreenMembers, ScreenRail } from './ScreenFrame'
import { ScreenPanel } from './ScreenPanel'
import { APP_SHELL_SPEC } from './SpecMarks'
import './appShell.css'

/** The anatomy of the signed-in frame, measured and explained. */
export function AppShellScreen() {
  // The first element of each fixture pair is also the React key, except in the surface list where
  // that same element names the CSS variable too, so it must be unique within its list. A surface
  // token is written without its leading dashes, since the swatch adds them when it builds
  // `var(--token)`. In the rail strip `state` is spread after `showPreview`, so a state that
  // carries its own `showPreview` wins over the false given here. The `!` on the first community
  // silences the type check alone: an empty list would still throw when `id` is read.
  return (
    <ScreenFrame overlay={APP_SHELL_SPEC}>
      <ScreenRail active={SAMPLE_COMMUNITIES[0]!.id} previewOn="game-lab" />
      <ScreenChannelSidebar />
      <ScreenPanel aria-label="Kabuk şeması">
        <Topbar title="genel-sohbet" description={SAMPLE_CHANNEL_TOPIC} inboxDot />
        <div className="anatomy">
          <div>
            <div className="qv-t-micro qv-c-3">01 — App Shell</div>
            <h3 className="qv-t-h1">Yüzen çalışma alanı</h3>
            <p className="qv-c-2">
              Rail zemine oturur; kenar çubuğu, içerik ve bağlam paneli 8px aralıkla ayrılmış, radius-xl köşeli yüzen
              panellerdir. Kenarlık yerine katman rengi ve boşluk hiyerarşi kurar.
            </p>
          </div>
          <div className="anatomy-pair">
            <SpecCard title="Yüzey katmanları">
              {SURFACE_LEVELS.map(([token, label]) => (
                <div key={token} className="anatomy-row qv-t-sm">
                  <span className="anatomy-swatch" style={{ background: `var(--${token})` }} />
                  {label}
                  <code>{token}</code>
                </div>
              ))}
            </SpecCard>
            <SpecCard title="Kırılma noktaları">
              <table className="anatomy-table qv-t-sm">
                <tbody>
                  {BREAKPOINT_NOTES.map(([width, note]) => (
                    <tr key={width}>
                      <th scope="row">{width}</th>
                      <td>{note}</td>
                    </tr>
                  ))}
                </tbody>
              </table>
            </SpecCard>
          </div>
          <SpecCard title="Durum göstergeleri — renk + şekil">
            <div className="anatomy-strip qv-t-sm">
              {STATUS_NOTES.map(([status, label]) => (
                <span key={status} className="anatomy-row">
                  <PresenceDot status={status} size={12} inline />
                  {label}
                </span>
              ))}
              <span className="anatomy-row">
                <Avatar person={people.nuve} size={24} speaking decorative />
                Konuşuyor
              </span>
            </div>
          </SpecCard>
          <SpecCard title="Rail öğesi durumları & aktif kanal">
            <div className="anatomy-strip">
              {RAIL_ITEM_STATES.map(([label, state]) => (
                <span key={label} className="anatomy-state qv-t-caption qv-c-3">
                  <RailItem community={sampleCommunity('film-kulubu')} showPreview={false} {...state} />
                  {label}
                </span>
              ))}
            </div>
            <p className="qv-t-sm qv-c-2">
              Aktif topluluk: squircle etrafında violet hale + üstte küçük ışık çubuğu (soldaki beyaz hap kullanılmaz).
              Okunmamış: sağ üst köşede nokta. Bahsedilme: sağ alt sayaç. Aktif kanal: violet tonlu yüzey + soldan
              parlayan ince ray.
            </p>
          </SpecCard>
        </div>
      </ScreenPanel>
      <ScreenMembers />
    </ScreenFrame>
  )
}

/**
 * This constant stands below the component that uses it. That works because it is read during
 * rendering, when the module has finished loading; using it in a constant further up the file
 * would throw.
 */
const SpecCard = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className="qv-card anatomy-card">
    <h4 className="qv-t-label">{title}</h4>
    {children}
  </div>
)
