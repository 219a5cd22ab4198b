import { isRecord } from '@/core/is-record'

// Who can translate. The addresses are settings of this build.

export type ProviderId = 'deepseek' | 'openai' | 'custom' | 'google' | 'apple'

type Provider = {
  label: string
  baseURL: string
  /** Unless the user names another. */
  model: string
  needsKey: boolean
  /** Whether it can render a sentence word by word. */
  literal: boolean
  /** What its chat requests say besides the model and the messages. */
  options: Readonly<Record<string, unknown>>
}

const ANSWER_TOKENS = 400
/** As every service that speaks this language understands them. */
const USUAL_OPTIONS = { temperature: 0, max_tokens: ANSWER_TOKENS }

const chat = (
  label: string,
  baseURL: string,
  model: string,
  options: Provider['options'] = USUAL_OPTIONS,
): Provider => ({ label, baseURL, model, needsKey: true, literal: true, options })

const machine = (label: string, baseURL: string): Provider => ({
  label,
  baseURL,
  model: '',
  needsKey: false,
  literal: false,
  options: {},
})

export const PROVIDERS: Readonly<Record<ProviderId, Provider>> = {
  // These models think first unless they are told not to, and the answer would no longer fit.
  deepseek: chat('DeepSeek', 'https://api.deepseek.com', 'deepseek-flash', {
    ...USUAL_OPTIONS,
    thinking: { type: 'disabled' },
  }),
  openai: chat('OpenAI', 'https://api.openai.com/v1', 'gpt-6-luna', {
    // Allowed only without thinking; and "max_tokens" is refused.
    temperature: 0,
    reasoning_effort: 'none',
    max_completion_tokens: ANSWER_TOKENS,
  }),
  custom: chat('自定义（OpenAI 兼容）', '', ''),
  google: machine('Google 免费翻译', 'https://translate.googleapis.com'),
  apple: machine('Apple 翻译', ''),
}

export const isProvider = (value: unknown): value is ProviderId =>
  typeof value === 'string' && Object.hasOwn(PROVIDERS, value)

/** The provider as the source of a translated line. */
export function mtSourceOf(provider: string): string {
  if (provider === 'google') return 'Google 翻译'
  return isProvider(provider) ? PROVIDERS[provider].label : provider
}

export type MtConfig = {
  enabled: boolean
  provider: ProviderId
  apiKey: string
  model: string
  /** Only a provider of the user's own has one here. */
  baseURL: string
}

export const baseOf = ({ provider, baseURL }: Pick<MtConfig, 'provider' | 'baseURL'>): string =>
  provider === 'custom' ? baseURL.trim().replace(/\/+$/, '') : PROVIDERS[provider].baseURL

/** The key travels to this address, so it has to be a safe one. */
export function validBaseURL(text: string): boolean {
  if (!URL.canParse(text.trim())) return false
  const url = new URL(text.trim())
  if (url.username || url.password) return false
  const isHere = url.hostname === 'localhost' || url.hostname === '127.0.0.1'
  return url.protocol === 'https:' || (url.protocol === 'http:' && isHere)
}

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/** The stored settings as far as they can be used. What isn't complete is switched off. */
export function normalize(stored: unknown): MtConfig {
  const record = isRecord(stored) ? stored : {}
  const provider = isProvider(record.provider) ? record.provider : 'google'
  const { model, needsKey } = PROVIDERS[provider]
  const address = provider === 'custom' ? trimmed(record.baseURL) : ''
  const config = {
    provider,
    apiKey: trimmed(record.apiKey),
    model: trimmed(record.model) || model,
    baseURL: validBaseURL(address) ? address : '',
  }
  const hasAll =
    (!needsKey || config.apiKey !== '') &&
    (provider !== 'custom' || (config.baseURL !== '' && config.model !== ''))
  const enabled = record.enabled === true && hasAll && isProvider(record.provider)
  return { enabled, ...config }
}

const REGION_HINT =
  'OpenAI 在中国大陆等地区连不上或拒绝请求，不一定是 Key 的问题：可以改用 DeepSeek，或换回默认翻译'

export type MtTestResult = { ok: boolean; message: string }

/** Where a provider can't be reached from everywhere, its failures say so. */
export function withRegionHint(provider: ProviderId, result: MtTestResult): MtTestResult {
  const mayBeRegion = /（403）|连不上服务|没有响应|请求失败/.test(result.message)
  if (result.ok || provider !== 'openai' || !mayBeRegion) return result
  return { ok: false, message: `${result.message}。${REGION_HINT}` }
}
