import { text } from 'node:stream/consumers'
import type { Answer, Corner } from './world'

// A translation service that any text goes through in one piece.

const translate: Answer = async (request, response, url) => {
  const body = new URLSearchParams(await text(request))
  const lines = (body.get('q') ?? url.searchParams.get('q') ?? '').split('\n')
  const segments = lines.map(line => [`译文：${line}\n`, `${line}\n`])
  response.writeHead(200, { 'content-type': 'application/json; charset=utf-8' })
  response.end(JSON.stringify([segments]))
}

export const translator: Corner = {
  'translate.googleapis.com/translate_a/single': translate,
}
