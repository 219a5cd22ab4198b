import { expect, it } from 'vitest'
import { joinLines, plainParagraphs } from './plain-paragraphs'

it.each([
  [
    'a page copied with its line breaks',
    '駅前の商店街を抜けると、小さな川がある。そ\nの川のそばに、古い喫茶店が一軒だけ残ってい\nるのを見つけた。「お客さんは少ないけれど、\nやめないよ」\nと主人が笑った。\n\n窓際の席に座ると、川の音が聞こえる。コーヒ\nーの香りがした。',
    [
      '駅前の商店街を抜けると、小さな川がある。その川のそばに、古い喫茶店が一軒だけ残っているのを見つけた。「お客さんは少ないけれど、やめないよ」と主人が笑った。',
      '窓際の席に座ると、川の音が聞こえる。コーヒーの香りがした。',
    ],
  ],
  [
    'a column of a newspaper',
    '都内で二十四日、桜が開\n花した。平年より五日早\nい。担当者は「来週には\n満開」と話している。',
    ['都内で二十四日、桜が開花した。平年より五日早い。担当者は「来週には満開」と話している。'],
  ],
  [
    'a typeset page',
    'The bridge had been closed for repairs, and inter-\nnational trains waited at the small station for pas-\nsengers who never came.',
    [
      'The bridge had been closed for repairs, and international trains waited at the small station for passengers who never came.',
    ],
  ],
  [
    'an email wrapped by hand, with the one that it answers',
    '先日お話しした資料の件ですが、\n担当者が休暇を取っているため、お送りするのが\n来週になります。\n\n> 資料はいつまでに\n> いただけますか。\n\n田中 一郎\n株式会社サンプル 営業部 第二営業課',
    [
      '先日お話しした資料の件ですが、担当者が休暇を取っているため、お送りするのが来週になります。',
      '資料はいつまでにいただけますか。',
      '田中 一郎',
      '株式会社サンプル 営業部 第二営業課',
    ],
  ],
])('joins the lines of %s', (_, text, paragraphs) => {
  expect(plainParagraphs(text)).toEqual(paragraphs)
})

it.each([
  [
    'a song',
    '窓の外で鳴る遠い電車の音を数えて\n眠れないまま朝を待っているだけの僕は\nさよならも言えずに\nOh baby, dry your eyes 明日は来るから',
  ],
  [
    'an English song',
    'I walked along the river in the morning\nThinking of you\nAnd all the boats were waiting for the water\nTo carry them away',
  ],
  [
    'a chat',
    '花子: 今日の授業って何時からだっけ、忘れちゃった\n太郎: たしか1時半からだったと思うよ\n花子: ありがとう。\n太郎: どういたしまして、じゃあ駅前で待ってるね\n花子: わかった。',
  ],
  [
    'a recipe',
    '1. 玉ねぎを薄く切って、水にさらします\n2. フライパンに油を入れて温めます\n3. 玉ねぎを入れて、きつね色になるまで炒めます',
  ],
])("doesn't join the lines of %s", (_, text) => {
  expect(plainParagraphs(text)).toEqual(text.split('\n'))
})

it('joins the lines of a speech in a script', () => {
  expect(
    plainParagraphs('アキ「……来たか」\nミサキ「待って！　話を\n　　聞いて！！」\n『どうして』'),
  ).toEqual(['アキ「……来たか」', 'ミサキ「待って！　話を聞いて！！」', '『どうして』'])
})

it.each([
  ['a well-\nknown road', 'a well-known road'],
  ['pre-\nand post-war', 'pre- and post-war'],
  ['駅の\n前', '駅の前'],
  ['駅 A\n前', '駅 A 前'],
  ['客は\n1\n人だけ', '客は1人だけ'],
])('joins %j', (lines, line) => {
  expect(joinLines(lines)).toBe(line)
})
