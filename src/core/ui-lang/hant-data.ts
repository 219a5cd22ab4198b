import { CHARS, PHRASES } from './generated/hant'

/** What Taiwan calls things otherwise, or what characters and phrases alone would get wrong. */
const TERMS = {
  不支持: '不支援',
  假名表: '假名表',
  内存: '記憶體',
  列表: '清單',
  刷新: '重新整理',
  剪贴板: '剪貼簿',
  加载: '載入',
  反馈: '回饋',
  复读: '複讀',
  存储: '儲存',
  导入: '匯入',
  导出: '匯出',
  屏幕: '螢幕',
  意大利: '義大利',
  插件: '外掛',
  搜索: '搜尋',
  数据: '資料',
  文件: '檔案',
  文件夹: '資料夾',
  服务器: '伺服器',
  本地: '本機',
  模板: '範本',
  点赞: '按讚',
  界面: '介面',
  登录: '登入',
  相册: '相簿',
  粘贴: '貼上',
  缓存: '快取',
  缩略图: '縮圖',
  网络: '網路',
  菜单: '選單',
  视频: '影片',
  设备: '裝置',
  设置: '設定',
  账号: '帳號',
  邮箱: '電子信箱',
  链接: '連結',
  隐私政策: '隱私權政策',
  音频: '音訊',
  默认: '預設',
}

/** Japanese words without kana, as texts about the language quote them. */
const JAPANESE = ['本当']

/** Texts with a form of their own. Language choosers name each language in its own script. */
const WHOLE_TEXTS = { 简体中文: '简体中文' }

function readChars(): Map<string, string> {
  const chars = new Map<string, string>()
  for (let at = 0; at < CHARS.length; at += 2) chars.set(CHARS.charAt(at), CHARS.charAt(at + 1))
  return chars
}

function readPhrases(chars: ReadonlyMap<string, string>): Map<string, string> {
  const forms = new Map<string, string>()
  for (const line of PHRASES.split('\n')) {
    const [pair = '', ...phrases] = line.split(' ')
    const [special, form = ''] = pair
    for (const phrase of phrases) {
      const usual = forms.get(phrase) ?? Array.from(phrase, char => chars.get(char) ?? char)
      const characters = Array.from(phrase, (char, i) => (char === special ? form : usual[i]))
      forms.set(phrase, characters.join(''))
    }
  }
  return forms
}

const chars = readChars()

/** What Traditional Chinese is made with. What comes first counts first. */
export const HANT = {
  full: new Map(Object.entries(WHOLE_TEXTS)),
  japanese: JAPANESE,
  terms: new Map(Object.entries(TERMS)),
  phrases: readPhrases(chars),
  chars,
}
