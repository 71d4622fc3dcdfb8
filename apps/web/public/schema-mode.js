// The content security policy forbids generated code; the schema library then has to interpret its schemas.
globalThis.__zod_globalConfig = { jitless: true }
