import { TokenInput } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { DOMAIN_PATTERN } from '../sample/forms'
import { stageLabel } from '../sample/stageLabel'

/**
 * A domain holds no space, so a space can end one. The keyword field doesn't get this list. As a
 * constant it stays the same array on every render.
 */
const DOMAIN_SEPARATORS = [',', ' ']

/** The host of a typed address. Domains know no language, so that an I becomes an i in Turkish too. */
const toDomain = (typed: string) =>
  typed
    .toLowerCase()
    .replace(/^https?:\/\//, '')
    .replace(/\/.*$/, '')

/**
 * Returns null to accept a domain, or the message to show.
 */
const refuseOthers = (domain: string) =>
  DOMAIN_PATTERN.test(domain) ? null : 'Geçerli bir alan adı gir (örnek: ornek.com).'

export function TokenInputStory() {
  const [keywords, setKeywords] = useState(['reklam*', 'çekiliş', '*bedava*'])
  const [domains, setDomains] = useState(['ilan.example', '*.reklam.example'])
  // Needs its type written out, since an empty array gives nothing to infer one from. The error
  // shown is fixed and stays after a word is added.
  const [allowed, setAllowed] = useState<string[]>([])
  return (
    <div className="qv-stage col stretch" style={{ maxWidth: 520 }}>
      {stageLabel('Anahtar kelimeler (virgül, Enter veya yapıştırma ekler)')}
      <TokenInput
        label="Anahtar kelimeler"
        values={keywords}
        onValuesChange={setKeywords}
        placeholder="Kelime yaz, Enter’a bas"
        maxItems={1000}
        maxLength={60}
        help="kelime = tam kelime · kelime* = ile başlayan · *kelime* = içinde geçen"
      />
      {stageLabel('Doğrulama: alan adları')}
      <TokenInput
        label="Alan adları"
        values={domains}
        onValuesChange={setDomains}
        placeholder="ornek.com"
        maxItems={100}
        separators={DOMAIN_SEPARATORS}
        normalize={toDomain}
        validate={refuseOthers}
      />
      {stageLabel('Boş ve hata durumu')}
      <TokenInput
        label="İzin verilen kelimeler"
        values={allowed}
        onValuesChange={setAllowed}
        placeholder="Ör. kelebek"
        error="En az bir kelime gir."
      />
      {stageLabel('Pasif')}
      <TokenInput
        label="Düzenli ifadeler"
        values={['sat[ıi]l[ıi]k\\s+hesap']}
        onValuesChange={doNothing}
        mono
        disabled
      />
    </div>
  )
}
