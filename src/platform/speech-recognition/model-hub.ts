// Where models are downloaded from: Hugging Face, or a server with the same paths.

const HUB = (process.env.EXPO_PUBLIC_SPEECH_MODELS || 'https://huggingface.co').replace(/\/+$/, '')

/** Allowed SHA-256 hashes of the large files. Without this setting, the hub's own are trusted. */
const ALLOWED_HASHES = (process.env.EXPO_PUBLIC_SPEECH_SUMS ?? '')
  .toLowerCase()
  .match(/[\da-f]{64}/g)

export type HubModel = {
  /** "owner/name" for the latest edition, or "owner/name@commit". */
  repo: string
  /** Names of the files that the engine needs. */
  names: readonly string[]
}

export type HubFile = {
  name: string
  url: string
  /** Identifies the content: it differs between editions of a file. */
  blobId: string
  bytes: number
  /** Null for small files. */
  sha256: string | null
}

/** Returns the model's current files, all from one edition. */
export async function findModel(
  { repo, names }: HubModel,
  get: (url: string) => Promise<Pick<Response, 'json'>>,
): Promise<HubFile[]> {
  const [model, revision = 'main'] = repo.split('@')
  const url = `${HUB}/api/models/${model}/revision/${revision}?blobs=true`
  const edition: unknown = await (await get(url)).json()
  return names.map(name => readFile(edition, `${HUB}/${model}`, name))
}

type Listed = Partial<{
  rfilename: unknown
  blobId: unknown
  size: unknown
  lfs: { sha256?: unknown } | null
}>

function readFile(edition: unknown, repoUrl: string, name: string): HubFile {
  const { sha, siblings } = (edition ?? {}) as { sha?: unknown; siblings?: unknown }
  const files: (Listed | null)[] = Array.isArray(siblings) ? siblings : []
  const { blobId, size, lfs } = files.find(file => file?.rfilename === name) ?? {}
  const isListed = typeof blobId === 'string' && /^\w+$/.test(blobId) && typeof size === 'number'
  if (typeof sha !== 'string' || !isListed) throw new Error(`the hub does not list ${name}`)
  const sha256 = typeof lfs?.sha256 === 'string' ? lfs.sha256.toLowerCase() : null
  if (sha256 && ALLOWED_HASHES && !ALLOWED_HASHES.includes(sha256)) {
    throw new Error(`EXPO_PUBLIC_SPEECH_SUMS does not allow the hub's ${name}`)
  }
  return { name, url: `${repoUrl}/resolve/${sha}/${name}`, blobId, bytes: size, sha256 }
}
