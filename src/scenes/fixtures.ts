import { ADD_PAGE, ADD_RESULTS } from './data/add'
import { CARD_CONTENTS, SHARE_CARD } from './data/cards'
import { CATALOG } from './data/catalog'
import { FEED } from './data/feed'
import { HOME } from './data/home'
import { IMPORT_REPORT } from './data/import-report'
import { ITEMS } from './data/items'
import { KNOWN } from './data/known'
import { LOCAL_EPISODES } from './data/local-episodes'
import { LOGIN } from './data/login'
import { LOOKUP } from './data/lookup'
import { ONBOARDING } from './data/onboarding'
import { POINT_BOOKS } from './data/point-books'
import { PREP } from './data/prep'
import { PROGRESS } from './data/progress'
import { QUICK, QUICK_MORE } from './data/quick'
import { SAVED_LINES } from './data/saved-lines'
import { SAVED_POINTS, SAVED_WORDS, WORD_BOOK } from './data/saved-words'
import { SEARCH } from './data/search'
import { ABOUT, ACCOUNT, STORAGE } from './data/settings'
import { SOURCES } from './data/sources'
import { SUBS } from './data/subs'
import { VIDEO_OUTCOME } from './data/video-outcome'
import { STUDY_EP57 } from './studies/ep57'
import { STUDY_EP128 } from './studies/ep128'
import { STUDY_MEMBERS } from './studies/members'
import { MINIMAPS } from './studies/minimaps'
import { STUDY_SENTO } from './studies/sento'
import { STUDY_SHITAMACHI_2 } from './studies/shitamachi-2'
import { STUDY_TOKYO_WEEK } from './studies/tokyo-week'

/**
 * The demo data, which scenes show instead of the user's data. Immutable, plain data: the demo
 * store works on deep copies.
 */
export const FIXTURES = {
  sources: SOURCES,
  items: ITEMS,
  prep: PREP,
  progress: PROGRESS,
  studies: [
    STUDY_EP128,
    STUDY_EP57,
    STUDY_SHITAMACHI_2,
    STUDY_TOKYO_WEEK,
    STUDY_SENTO,
    STUDY_MEMBERS,
  ],
  minimaps: MINIMAPS,
  savedLines: SAVED_LINES,
  savedWords: SAVED_WORDS,
  known: KNOWN,
  catalog: CATALOG,
  importReport: IMPORT_REPORT,
  search: SEARCH,
  quick: QUICK,
  quickMore: QUICK_MORE,
  cards: { share: SHARE_CARD, contents: CARD_CONTENTS },
  login: LOGIN,
  onboarding: ONBOARDING,
  lookup: LOOKUP,
  videoOutcome: VIDEO_OUTCOME,
  home: HOME,
  subs: SUBS,
  about: ABOUT,
  wordBook: WORD_BOOK,
  savedPoints: SAVED_POINTS,
  pointBooks: POINT_BOOKS,
  account: ACCOUNT,
  storage: STORAGE,
  addResults: ADD_RESULTS,
  addPage: ADD_PAGE,
  feed: FEED,
  localEpisodes: LOCAL_EPISODES,
}

export type FixtureWorld = typeof FIXTURES
