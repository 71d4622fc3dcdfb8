/*
 * Shows four inputs: one with a help text, one with an error, a search field with a keycap at its
 * end, and one with a forced focus look. The search field has no visible label, so `aria-label`
 * names it.
 */
import { Input, Keycap } from '@kelva/ui'
import { Columns } from '../Columns'
import { SAMPLE_ME } from '../sample/people'

export function InputStory() {
  return (
    <Columns count={2} gap={16}>
      <Input
        label="Kullanıcı adı"
        placeholder={`ornek: ${SAMPLE_ME.id}`}
        help="Harf, rakam, nokta ve alt çizgi."
        autoComplete="off"
      />
      <Input
        label="E-posta"
        defaultValue={`${SAMPLE_ME.id}@kelva`}
        error="Geçerli bir e-posta adresi gir."
        autoComplete="off"
      />
      <Input
        icon="search"
        placeholder="Topluluklarda ara"
        aria-label="Topluluklarda ara"
        trailing={<Keycap keys={['Ctrl', 'K']} />}
      />
      <Input label="Odak" defaultValue="genel-sohbet" icon="text-channel" focus />
    </Columns>
  )
}
