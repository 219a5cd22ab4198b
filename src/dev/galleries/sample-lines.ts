import { lineOf } from '@/ui/transcript/sample-line'

export const SPOKEN = lineOf(
  '昨日|きのう/さ/、/駅前|えきまえ/の/カフェ|café/で/友達|ともだち/と/コーヒー|coffee/' +
    '飲んでたら|のんでたら/、/急に|きゅうに/雨|あめ/が/降ってきちゃって|ふってきちゃって/。',
  { でたら: 'shukuyaku', ちゃって: 'shukuyaku' },
)

export const KANSAI = lineOf('ほんま/に/？/ /めっちゃ/ええ/やん/。', {
  ほんま: 'kansai',
  めっちゃ: 'zokugo',
  ええやん: 'kansai',
})

/** The readings are wider than their kanji. */
export const POLITE = lineOf(
  'ご/注文|ちゅうもん/、/確かに|たしかに/承りました|うけたまわりました/。/' +
    '少々|しょうしょう/お待ち|おまち/ください/。',
)

export const BLUNT = lineOf('うるせえ/な/。/わかっ/てる/って/言ってん|いってん/だろ/。', {
  うるせえ: 'onbin',
  てる: 'shukuyaku',
  言ってんだろ: 'rough',
})

export const ENGLISH = lineOf(`I/ /never/ /thought/ /it/ /would/ /rain/ /today/.`)
export const CHINESE = lineOf('我/没/想到/今天/会/下雨/。')
export const ARABIC = lineOf('شربت/ /القهوة/ /مع/ /صديقي/ /أمس/.')
