// Reads files for the page, which a dictionary would keep busy for a second on a slow phone.

/** Without the bytes, the status of the answer; 0 where there was none. */
export type FileRead = ArrayBuffer | number

async function read(url: string): Promise<FileRead> {
  try {
    const reply = await fetch(url)
    return reply.ok ? await reply.arrayBuffer() : reply.status
  } catch {
    return 0
  }
}

self.onmessage = async ({ data, ports }: MessageEvent<string>) => {
  const file = await read(data)
  ports[0]!.postMessage(file, typeof file === 'number' ? [] : [file])
}
