/**
 * The content security policy forbids generated code, so the schema library has to interpret its schemas. It looks for this
 * when it loads.
 */
Object.assign(globalThis, { __zod_globalConfig: { jitless: true } })
