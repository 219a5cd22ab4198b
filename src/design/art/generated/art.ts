// Made by scripts/make-art.mjs.
export const ART = {
  'cover.chatcafe': {
    '72x72': require('../../../../assets/art/cover_chatcafe-72x72.png'),
  },
  'cover.dokushokai': {
    '18x18': require('../../../../assets/art/cover_dokushokai-18x18.png'),
    '173x173': require('../../../../assets/art/cover_dokushokai-173x173.png'),
  },
  'cover.kansaiben': {
    '44x44': require('../../../../assets/art/cover_kansaiben-44x44.png'),
    '104x104': require('../../../../assets/art/cover_kansaiben-104x104.png'),
  },
  'cover.kansaijin': {
    '104x104': require('../../../../assets/art/cover_kansaijin-104x104.png'),
  },
  'cover.kansaiken': {
    '36x36': require('../../../../assets/art/cover_kansaiken-36x36.png'),
    '44x44': require('../../../../assets/art/cover_kansaiken-44x44.png'),
    '48x48': require('../../../../assets/art/cover_kansaiken-48x48.png'),
    '52x52': require('../../../../assets/art/cover_kansaiken-52x52.png'),
    '96x96': require('../../../../assets/art/cover_kansaiken-96x96.png'),
  },
  'cover.news5': {
    '36x36': require('../../../../assets/art/cover_news5-36x36.png'),
    '44x44': require('../../../../assets/art/cover_news5-44x44.png'),
    '52x52': require('../../../../assets/art/cover_news5-52x52.png'),
  },
  'cover.obachan': {
    '44x44': require('../../../../assets/art/cover_obachan-44x44.png'),
    '104x104': require('../../../../assets/art/cover_obachan-104x104.png'),
  },
  'cover.otona': {
    '18x18': require('../../../../assets/art/cover_otona-18x18.png'),
    '48x48': require('../../../../assets/art/cover_otona-48x48.png'),
    '72x72': require('../../../../assets/art/cover_otona-72x72.png'),
    '173x173': require('../../../../assets/art/cover_otona-173x173.png'),
  },
  'cover.tonari': {
    '18x18': require('../../../../assets/art/cover_tonari-18x18.png'),
    '36x36': require('../../../../assets/art/cover_tonari-36x36.png'),
    '44x44': require('../../../../assets/art/cover_tonari-44x44.png'),
    '48x48': require('../../../../assets/art/cover_tonari-48x48.png'),
    '52x52': require('../../../../assets/art/cover_tonari-52x52.png'),
    '96x96': require('../../../../assets/art/cover_tonari-96x96.png'),
  },
  'cover.yurutto': {
    '22x22': require('../../../../assets/art/cover_yurutto-22x22.png'),
    '28x28': require('../../../../assets/art/cover_yurutto-28x28.png'),
    '36x36': require('../../../../assets/art/cover_yurutto-36x36.png'),
    '44x44': require('../../../../assets/art/cover_yurutto-44x44.png'),
    '48x48': require('../../../../assets/art/cover_yurutto-48x48.png'),
    '52x52': require('../../../../assets/art/cover_yurutto-52x52.png'),
    '72x72': require('../../../../assets/art/cover_yurutto-72x72.png'),
    '96x96': require('../../../../assets/art/cover_yurutto-96x96.png'),
  },
  'logo.google': {
    '14x14': require('../../../../assets/art/logo_google-14x14.png'),
  },
  'logo.microsoft': {
    '13x13': require('../../../../assets/art/logo_microsoft-13x13.png'),
  },
  'thumb.ekimae': {
    '173x130': require('../../../../assets/art/thumb_ekimae-173x130.png'),
  },
  'thumb.gyomu': {
    '44x44': require('../../../../assets/art/thumb_gyomu-44x44.png'),
    '104x58': require('../../../../assets/art/thumb_gyomu-104x58.png'),
    '173x97': require('../../../../assets/art/thumb_gyomu-173x97.png'),
    '358x201': require('../../../../assets/art/thumb_gyomu-358x201.png'),
  },
  'thumb.jikka': {
    '104x58': require('../../../../assets/art/thumb_jikka-104x58.png'),
  },
  'thumb.local-ep1': {
    '104x58': require('../../../../assets/art/thumb_local-ep1-104x58.png'),
  },
  'thumb.local-ep2': {
    '104x58': require('../../../../assets/art/thumb_local-ep2-104x58.png'),
  },
  'thumb.local-ep3': {
    '104x58': require('../../../../assets/art/thumb_local-ep3-104x58.png'),
  },
  'thumb.local-ep4': {
    '104x58': require('../../../../assets/art/thumb_local-ep4-104x58.png'),
  },
  'thumb.local-ep5': {
    '104x58': require('../../../../assets/art/thumb_local-ep5-104x58.png'),
  },
  'thumb.nabe': {
    '104x58': require('../../../../assets/art/thumb_nabe-104x58.png'),
  },
  'thumb.roomtour': {
    '104x58': require('../../../../assets/art/thumb_roomtour-104x58.png'),
    '358x201': require('../../../../assets/art/thumb_roomtour-358x201.png'),
  },
  'thumb.tokyo-week': {
    '44x44': require('../../../../assets/art/thumb_tokyo-week-44x44.png'),
    '104x58': require('../../../../assets/art/thumb_tokyo-week-104x58.png'),
    '358x201': require('../../../../assets/art/thumb_tokyo-week-358x201.png'),
  },
}
