import { handleUrl } from '@/youtube/addresses'
import { toUrl } from './to-url'

/** With a scheme, as far as the signs of any writing let it go. */
const ADDRESS =
  /\b(?:https?:\/\/|feed:|podcast:|pcast:)[^\s<>"“”‘’「」『』【】《》〈〉（），。、！？；：…]+/i

/** Names hold dots too: "Mr.Children" and "Node.js" are searched for, "radio.fm" is opened. */
const BARE_HOST =
  /^(www\.\S+\.\S+|[a-z\d-]+(\.[a-z\d-]+)*\.([a-z]{2,}\/\S*|com|net|org|edu|io|fm|tv|me|co|app|dev|info|blog|xyz|jp|cn|tw|hk|kr|us|uk|au|ca|de|at|ch|fr|be|es|mx|it|ru|br|pt|th|vn|in|nl|se))$/i

/**
 * The link that a text is, or that it holds, as the texts do that apps share: "推荐你听「…」
 * https://…". Null for words.
 */
export function linkInText(text: string): string | null {
  const words = text.trim()
  if (handleUrl(words)) return words
  const [address] = ADDRESS.exec(words) ?? []
  if (address === undefined) return BARE_HOST.test(words) ? toUrl(words) : null
  // Among other words an address ends where they go on without a blank: "https://a.example/1复制".
  const link = address === words ? address : address.replace(/[^\x21-\x7e].*|[.,:;!?)\]']+$/s, '')
  return toUrl(link) && link
}
