/*
 * Shows meters as quotas and as progress bars. The quotas are partly used, nearly full and exactly
 * full (15 of 15); the progress bars show a value with its own text and a label that is hidden
 * from view.
 */
import { Meter } from '@kelva/ui'
import { stageLabel } from '../sample/stageLabel'

export function MeterStory() {
  return (
    <div className="qv-stage col stretch" style={{ maxWidth: 360 }}>
      {stageLabel('Kota')}
      <Meter label="Statik emojiler" value={42} max={100} />
      <Meter label="Hareketli emojiler" value={86} max={100} />
      <Meter label="Kanal webhook'ları" value={15} max={15} />
      {stageLabel('İlerleme')}
      <Meter kind="progress" size="sm" label="kedi.png yükleniyor" value={64} max={100} valueText="%64" />
      <Meter kind="progress" size="sm" label="Gizli etiketli ilerleme" hideLabel value={30} max={100} />
    </div>
  )
}
