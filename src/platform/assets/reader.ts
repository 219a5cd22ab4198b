// Reads files for the page, which a dictionary would keep busy for a second on a slow phone.

export type Question = { url: string; as: 'bytes' | 'text' | 'nothing' }

/** Without the file's content, the status of the answer; 0 where there was none. */
export type FileRead = ArrayBuffer | string | number

/** By the app worker, which not every page can have. */
async function isKept(url: string): Promise<boolean> {
  try {
    return (await caches.match(url, { ignoreVary: true })) !== undefined
  } catch {
    return false
  }
}

async function read({ url, as }: Question): Promise<FileRead> {
  if (as === 'nothing' && (await isKept(url))) return 200
  try {
    const reply = await fetch(url, { priority: as === 'nothing' ? 'low' : 'auto' })
    if (reply.ok && as === 'bytes') return await reply.arrayBuffer()
    if (reply.ok && as === 'text') return await reply.text()
    // Reading it to the end puts it into the browser's cache.
    await reply.body?.pipeTo(new WritableStream())
    return reply.status
  } catch {
    return 0
  }
}

self.onmessage = async ({ data, ports }: MessageEvent<Question>) => {
  const file = await read(data)
  ports[0]!.postMessage(file, file instanceof ArrayBuffer ? [file] : [])
}
