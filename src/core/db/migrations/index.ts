import prepTasks from './0000_prep_tasks'
import reader from './0001_reader'
import dismissed from './0002_dismissed'
import sourceIconUrl from './0003_source_icon_url'
import translations from './0004_translations'
import cardEdits from './0005_card_edits'
import transcriptLines from './0006_transcript_lines'
import reports from './0007_reports'
import sourcePrefs from './0008_source_prefs'
import localKv from './0009_local_kv'
import readerSettings from './0010_reader_settings'
import downloads from './0011_downloads'
import clips from './0012_clips'
import accountShelf from './0013_account_shelf'
import sync from './0014_sync'
import prepElapsed from './0015_prep_elapsed'
import browsedSources from './0016_browsed_sources'
import feedTimes from './0017_feed_times'
import itemsInShort from './0018_items_in_short'

/** The SQL of each migration, by its `tag` in the journal. */
export const migrations: Record<string, string> = {
  '0000_prep_tasks': prepTasks,
  '0001_reader': reader,
  '0002_dismissed': dismissed,
  '0003_source_icon_url': sourceIconUrl,
  '0004_translations': translations,
  '0005_card_edits': cardEdits,
  '0006_transcript_lines': transcriptLines,
  '0007_reports': reports,
  '0008_source_prefs': sourcePrefs,
  '0009_local_kv': localKv,
  '0010_reader_settings': readerSettings,
  '0011_downloads': downloads,
  '0012_clips': clips,
  '0013_account_shelf': accountShelf,
  '0014_sync': sync,
  '0015_prep_elapsed': prepElapsed,
  '0016_browsed_sources': browsedSources,
  '0017_feed_times': feedTimes,
  '0018_items_in_short': itemsInShort,
}
