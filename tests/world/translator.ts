import { text } from 'node:stream/consumers'
import type { Answer, Corner } from './world'

// A translation service that any text goes through in one piece, but for one line, which it can translate.

const KNOWN: Readonly<Record<string, string>> = {
  '四段目に、猫がいました。': '第四段有一只猫。',
}

const translate: Answer = async (request, response, url) => {
  const body = new URLSearchParams(await text(request))
  const lines = (body.get('q') ?? url.searchParams.get('q') ?? '').split('\n')
  const segments = lines.map(line => [`${KNOWN[line] ?? `译文：${line}`}\n`, `${line}\n`])
  response.writeHead(200, { 'content-type': 'application/json; charset=utf-8' })
  response.end(JSON.stringify([segments]))
}

export const translator: Corner = {
  'translate.googleapis.com/translate_a/single': translate,
}
