/**
 * The migrations in order. `when` identifies a migration in every database that has run it, so
 * never change a released entry: add a new one.
 */
export const migrationJournal = {
  version: '7',
  dialect: 'sqlite',
  entries: [
    { idx: 0, version: '6', when: 1793512843793, tag: '0000_prep_tasks', breakpoints: true },
    { idx: 1, version: '6', when: 1794301751561, tag: '0001_reader', breakpoints: true },
    { idx: 2, version: '6', when: 1794305161726, tag: '0002_dismissed', breakpoints: true },
    { idx: 3, version: '6', when: 1794310803847, tag: '0003_source_icon_url', breakpoints: true },
    { idx: 4, version: '6', when: 1794398225777, tag: '0004_translations', breakpoints: true },
    { idx: 5, version: '6', when: 1794403221036, tag: '0005_card_edits', breakpoints: true },
    { idx: 6, version: '6', when: 1794404512325, tag: '0006_transcript_lines', breakpoints: true },
    { idx: 7, version: '6', when: 1794405071589, tag: '0007_reports', breakpoints: true },
    { idx: 8, version: '6', when: 1794411401997, tag: '0008_source_prefs', breakpoints: true },
    { idx: 9, version: '6', when: 1794411685917, tag: '0009_local_kv', breakpoints: true },
    { idx: 10, version: '6', when: 1794412479798, tag: '0010_reader_settings', breakpoints: true },
    { idx: 11, version: '6', when: 1794413724048, tag: '0011_downloads', breakpoints: true },
    { idx: 12, version: '6', when: 1794432012531, tag: '0012_clips', breakpoints: true },
    { idx: 13, version: '6', when: 1794470192299, tag: '0013_account_shelf', breakpoints: true },
    { idx: 14, version: '6', when: 1794471915484, tag: '0014_sync', breakpoints: true },
    { idx: 15, version: '6', when: 1794649294613, tag: '0015_prep_elapsed', breakpoints: true },
    { idx: 16, version: '6', when: 1794730030604, tag: '0016_browsed_sources', breakpoints: true },
    { idx: 17, version: '6', when: 1798076400000, tag: '0017_feed_times', breakpoints: true },
    { idx: 18, version: '6', when: 1798084800000, tag: '0018_items_in_short', breakpoints: true },
  ],
}
