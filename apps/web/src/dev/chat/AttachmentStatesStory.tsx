/*
 * Shows attachments in their less common states: a hidden picture, a gallery, an upload in
 * progress, a failed file, an embedded player and a long code block. The failed file and the
 * upload keep state of their own, so retrying one leaves the other alone.
 */
import { CodeBlock, FileAttachment, ImageAttachment, ImageGrid, LinkEmbed } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { stageLabel } from '../sample/stageLabel'

const STEP_MS = 400
const STEP_PERCENT = 5
const SCENES = ['peaks', 'city', 'nebula', 'dunes', 'ocean', 'forest'].map((art) => ({ art }))

const MODULE = `export interface Room {
  id: string
  people: Set<string>
}

const rooms = new Map<string, Room>()

export const openRoom = (id: string) => rooms.set(id, { id, people: new Set() })
export const closeRoom = (id: string) => rooms.delete(id)`

export function AttachmentStatesStory() {
  // Starts as failed; retrying only clears the flag, and nothing sets it again until the story is
  // mounted anew.
  const [failed, setFailed] = useState(true)
  return (
    <div className="qv-stage col">
      {stageLabel('Spoiler · 4+ görsel galerisi')}
      <div className="story-row">
        <ImageAttachment art="dusk" seed={7} spoiler width={320} height={180} meta="final-sahnesi.png · 1920×1080" />
        <ImageGrid items={SCENES} onOpen={doNothing} />
      </div>
      {stageLabel('Yükleme · hata')}
      <Upload />
      <FileAttachment name="afis-katmanlari.psd" size={24_641_536} failed={failed} onRetry={() => setFailed(false)} />
      {stageLabel('Tıklayınca yüklenen oynatıcı')}
      <LinkEmbed
        url="https://video.example/izle/ilk-isik"
        site="video.example"
        provider="kelva-creators"
        title="İlk Işık — kısa film"
        description="Açık lisanslı bir animasyon filmi; oynatıcı yalnızca tıkladığında yüklenir."
        image={{ art: 'forest' }}
        player={{ src: 'https://video.example/oynatici/ilk-isik?autoplay=1' }}
      />
      {stageLabel('Uzun kod bloğu')}
      <CodeBlock lang="ts" maxLines={6}>
        {MODULE}
      </CodeBlock>
    </div>
  )
}

/** An upload on its way. Without a percentage it has ended, also where it was cancelled. */
function Upload() {
  // Starting at 35 and rising by 5 every 400 ms, it takes 13 steps, or about 5.2 seconds, to reach
  // 100.
  const [percent, setPercent] = useState<number | null>(35)
  const running = percent !== null && percent < 100
  // Depends on whether the upload runs and not on the percentage, so one interval lasts for the
  // whole upload. The updater form reads the latest value, which this closure would otherwise hold
  // as it was at the start.
  useEffect(() => {
    if (!running) return
    const timer = setInterval(
      () => setPercent((now) => (now === null ? null : Math.min(100, now + STEP_PERCENT))),
      STEP_MS,
    )
    // Runs on completion, cancellation and unmounting, so the timer does not outlive the upload.
    return () => clearInterval(timer)
  }, [running])
  return (
    <FileAttachment
      name="turnuva-kayitlari.zip"
      size={90_177_536}
      progress={running ? percent : null}
      onCancel={() => setPercent(null)}
      onDownload={doNothing}
    />
  )
}
