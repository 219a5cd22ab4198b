// Reads files for the page, which a dictionary would keep busy for a second on a slow phone.

export type FileBytes = ArrayBuffer | null

async function read(url: string): Promise<FileBytes> {
  try {
    const reply = await fetch(url)
    return reply.ok ? await reply.arrayBuffer() : null
  } catch {
    return null
  }
}

self.onmessage = async ({ data, ports }: MessageEvent<string>) => {
  const bytes = await read(data)
  ports[0]!.postMessage(bytes, bytes ? [bytes] : [])
}
