export const SAMPLE_PERMISSION_ROWS = [
  { id: 'view', label: 'Kanalı görüntüle', help: 'Kanalı görebilir ve okuyabilir.' },
  { id: 'send', label: 'Mesaj gönder', help: 'Metin kanallarına mesaj gönderebilir.' },
  { id: 'react', label: 'Tepki ekle', help: 'Mesajlara yeni tepkiler ekleyebilir.' },
] as const

/** Whether the whole text is a domain; one that begins with `*.` means all below it. */
export const DOMAIN_PATTERN = /^(\*\.)?([a-z0-9-]+\.)+[a-z]{2,24}$/
