// Ids of the demo data, by which its records refer to each other.

export const SRC = {
  yurutto: 'yurutto',
  tonari: 'tonari',
  news5: 'news5',
  kansaiken: 'kansaiken',
  kurashi: 'kurashi',
  yui: 'yui',
  shitamachi: 'shitamachi',
} as const

export const ITEM = {
  ep126: 'ep126',
  ep127: 'ep127',
  ep128: 'ep128',
  ep129: 'ep129',
  ep130: 'ep130',
  ep131: 'ep131',
  ep57: 'ep57',
  sento: 'sento',
  members: 'members',
  tokyoWeek: 'tokyo-week',
  gyomu: 'gyomu',
  roomtour: 'roomtour',
  jikka: 'jikka',
  nabe: 'nabe',
  shitamachi1: 'shitamachi-1',
  shitamachi2: 'shitamachi-2',
  shitamachi3: 'shitamachi-3',
  shitamachi4: 'shitamachi-4',
  shitamachi5: 'shitamachi-5',
  tonari58: 'tonari-58',
  kansai45: 'kansaiken-45',
  veranda: 'veranda',
  news1025: 'news-1025',
  benri: 'benri',
  dokusho: 'dokusho',
  otona212: 'otona-212',
  dokushokai40: 'dokushokai-40',
  ekimae1: 'ekimae-1',
} as const

const DEMO_IDS = new Set<string>([...Object.values(SRC), ...Object.values(ITEM)])

/** Whether an id belongs to the demo data. */
export const isDemoId = (id: string): boolean => DEMO_IDS.has(id)

/** Shows of the demo directory. Three of them are also demo sources. */
export const SHOW = {
  yurutto: SRC.yurutto,
  tonari: SRC.tonari,
  kansaiken: SRC.kansaiken,
  kansaiben: 'kansaiben',
  obachan: 'obachan',
  kansaijin: 'kansaijin',
  otona: 'otona',
  dokushokai: 'dokushokai',
  ekimae: 'ekimae',
} as const

export const EMAIL = 'mika@example.com'
