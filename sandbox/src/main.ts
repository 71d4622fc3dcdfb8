import { parseArgs } from 'node:util'
import { createSandbox } from './server'
import { SAMPLE_CODE, SAMPLE_PASSWORD } from './world'

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '4600' },
    static: { type: 'string' },
    /** Where the application is served, when not from here. */
    address: { type: 'string' },
    'test-controls': { type: 'boolean', default: false },
  },
})

const wanted = Number(values.port)
const sandbox = await createSandbox({
  port: wanted,
  staticDir: values.static,
  siteAddress: values.address,
  testControls: values['test-controls'],
  onMail: (mail) => console.log(`E-posta: ${mail.from} → ${mail.to} (${mail.kind}): ${mail.link || mail.subject}`),
})

if (wanted && sandbox.port !== wanted) console.log(`Port ${wanted} is taken, using ${sandbox.port}.`)
console.log(`
  KELVA  ${values.address ?? sandbox.url}

  Two people to sign in as, in two browsers:
    deniz@kelva.test   ${SAMPLE_PASSWORD}
    ece@kelva.test     ${SAMPLE_PASSWORD}

  And one of the platform's own staff:
    asli@kelva.test    ${SAMPLE_PASSWORD}   code ${SAMPLE_CODE}
`)

const stop = () => sandbox.close().then(() => process.exit(0))
process.on('SIGINT', stop)
process.on('SIGTERM', stop)
