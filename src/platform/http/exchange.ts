import { joinBytes } from '../join-bytes'
import type { HttpFetch, HttpInit, HttpResponse } from './types'

/** `content-length`, where there is one, counts the bytes as the body gives them. */
export type Answer = Pick<HttpResponse, 'status' | 'headers' | 'url' | 'body'>

/** Sends one request on one platform. Rejects, for whatever reason, when no answer came. */
export type Send = (url: string, init: HttpInit, signal: AbortSignal) => Promise<Answer>

class HttpError extends Error {
  constructor(name: 'TimeoutError' | 'AbortError' | 'NetworkError', cause?: unknown) {
    super(cause instanceof Error ? cause.message : name, { cause })
    this.name = name
  }
}

const BODILESS_STATUS = [204, 205, 304]

/**
 * What phone and browser share: time limit, cancelling, named errors and reading the body. A broken
 * connection is told of once `mayFail` resolves.
 */
export function createHttpFetch(send: Send, mayFail = async () => {}): HttpFetch {
  return async (url, init = {}) => {
    const exchange = watchExchange(init, mayFail)
    const answer = await send(url, init, exchange.signal).catch(async error => {
      throw await exchange.fail(error)
    })
    const hasBody = init.method !== 'HEAD' && !BODILESS_STATUS.includes(answer.status)
    const body = hasBody && answer.body ? watchBody(answer.body, answer.headers, exchange) : null
    if (!body) exchange.over()

    const bytes = () => (body ? readAll(body) : Promise.resolve(new Uint8Array()))
    const text = async () => new TextDecoder().decode(await bytes())
    return {
      status: answer.status,
      ok: answer.status >= 200 && answer.status <= 299,
      headers: answer.headers,
      url: answer.url,
      body,
      bytes,
      text,
      json: async () => JSON.parse(await text()),
    }
  }
}

type Exchange = ReturnType<typeof watchExchange>

/** Stops an exchange at its time limit or at the caller's wish, for as long as it lasts. */
function watchExchange({ signal: wish, timeoutMs }: HttpInit, mayFail: () => Promise<void>) {
  const controller = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  let reason: HttpError | undefined

  const over = () => {
    clearTimeout(timer)
    wish?.removeEventListener('abort', onWish)
  }
  /** Closes what is still open. The first reason counts, and is given back. */
  const stop = (error?: unknown) => {
    over()
    reason ??= error instanceof HttpError ? error : new HttpError('NetworkError', error)
    controller.abort()
    return reason
  }
  const fail = async (error: unknown) => {
    await mayFail()
    return stop(error)
  }
  const onWish = () => stop(new HttpError('AbortError'))

  if (timeoutMs !== undefined)
    timer = setTimeout(() => stop(new HttpError('TimeoutError')), timeoutMs)
  wish?.addEventListener('abort', onWish)
  if (wish?.aborted) onWish()
  return { signal: controller.signal, over, stop, fail }
}

/**
 * The stream asks for its first chunk at once. That matters on the phone, whose client reports a
 * connection that breaks before anyone reads as a complete, shorter body.
 */
function watchBody(source: ReadableStream<Uint8Array>, headers: Headers, exchange: Exchange) {
  const announced = Number(headers.get('content-length') ?? 0)
  const reader = source.getReader()
  let received = 0
  return new ReadableStream<Uint8Array>({
    start(controller) {
      // The phone's client doesn't tell the reader in every state that its request was stopped.
      const onStop = () => controller.error(exchange.stop())
      if (exchange.signal.aborted) onStop()
      else exchange.signal.addEventListener('abort', onStop)
    },
    async pull(controller) {
      try {
        const { done, value } = await reader.read()
        if (!done) {
          received += value.length
          controller.enqueue(value)
        } else if (received < announced) {
          throw new Error(`The body ended after ${received} of ${announced} bytes`)
        } else {
          exchange.over()
          controller.close()
        }
      } catch (error) {
        controller.error(await exchange.fail(error))
      }
    },
    cancel() {
      exchange.stop()
    },
  })
}

async function readAll(body: ReadableStream<Uint8Array>): Promise<Uint8Array> {
  const reader = body.getReader()
  const chunks: Uint8Array[] = []
  for (;;) {
    const { done, value } = await reader.read()
    if (done) return joinBytes(chunks)
    chunks.push(value)
  }
}
