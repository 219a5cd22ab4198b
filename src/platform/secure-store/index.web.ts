import { openIndexedDb, resultOf, storeAll } from '@/platform/indexed-db'
import { createMutex } from '@/platform/mutex'
import { NotSecurePage } from '@/platform/tab-lock/types'
import type { SecureStore } from './types'

// IndexedDB stores the values, encrypted with a non-extractable key that is stored beside them.

type Secret = { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer }
type Vault = { db: IDBDatabase; key: CryptoKey }

const KEY = 'key'

async function openVault(): Promise<Vault> {
  if (!globalThis.crypto?.subtle) {
    throw new NotSecurePage('secrets can be kept only on an https or localhost page')
  }
  const db = await openIndexedDb('secure-store', { keys: {}, secrets: {} })
  // The browser closes the database to clear the site's data, including the key.
  db.onclose = () => {
    opened = null
  }
  const stored: CryptoKey | undefined = await resultOf(
    db.transaction('keys').objectStore('keys').get(KEY),
  )
  if (stored) return { db, key: stored }
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ])
  await storeAll(db, ['keys'], store => store('keys').add(key, KEY))
  return { db, key }
}

let opened: Promise<Vault> | null = null

function vault(): Promise<Vault> {
  opened ??= openVault().catch(error => {
    opened = null
    throw error
  })
  return opened
}

/** Throws for keys that Android's store would refuse. */
function checkKey(key: string) {
  if (!/^[\w.-]+$/.test(key)) throw new Error(`invalid key for the secure store: ${key}`)
}

/** Mutex: encryption is asynchronous, so without it a secret could reappear after its removal. */
const runExclusive = createMutex()

async function get(name: string): Promise<string | null> {
  checkKey(name)
  const { db, key } = await vault()
  const secret: Secret | undefined = await resultOf(
    db.transaction('secrets').objectStore('secrets').get(name),
  )
  if (!secret) return null
  const { iv, data } = secret
  return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data))
}

async function set(name: string, value: string) {
  checkKey(name)
  const { db, key } = await vault()
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const text = new TextEncoder().encode(value)
  const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, text)
  await storeAll(db, ['secrets'], store => store('secrets').put({ iv, data }, name))
}

async function remove(name: string) {
  checkKey(name)
  const { db } = await vault()
  await storeAll(db, ['secrets'], store => store('secrets').delete(name))
}

export const secureStore: SecureStore = {
  get: name => runExclusive(() => get(name)),
  set: (name, value) => runExclusive(() => set(name, value)),
  remove: name => runExclusive(() => remove(name)),
}
