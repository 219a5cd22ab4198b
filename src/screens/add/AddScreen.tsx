import { useState } from 'react'
import { pickAndImport } from '@/books/local/import-actions'
import { LOCAL_TEXT } from '@/books/local/local-text'
import { useLocalItems } from '@/books/local/source-view'
import { LOCAL_SOURCE } from '@/core/files/media-file'
import { useStudyLang } from '@/core/lang/current'
import { studyLangName } from '@/core/lang/options'
import { pickAndImportOpml } from '@/feeds/opml/import-run'
import { setSourcePref } from '@/feeds/source-prefs'
import { go } from '@/nav/navigate-ops'
import { useRequestedCode } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import { BooksSheet } from '@/screens/books/BooksSheet'
import { useBooksSheet, useRestoreBooks } from '@/screens/books/model/books-sheet'
import { AddPage } from './AddPage'
import { type AddCode, CODE_OF_KIND } from './add-codes'
import { failedView } from './failed-link'
import { clipView, isShow, previewedView } from './found-show'
import { subscribeTo, useClipboardShow, useIsSubscribed, useLinkCheck } from './link-check'
import { PodcastLangSheet } from './PodcastLangSheet'
import { useChart } from './use-chart'
import { useGated } from './use-gated'
import { YoutubeChannels } from './YoutubeChannels'

/** The page for adding a subscription, with the user's data. */
export function AddScreen() {
  const requested = useRequestedCode('add')
  const params = usePageParams<{ link?: string; overlay?: string }>()
  const studied = useStudyLang()

  const check = useLinkCheck(params.link || null)
  const { link, preview } = check
  const found = preview && isShow(preview) ? preview : null
  const view = found ? previewedView(found, studied) : undefined
  const failure = preview && !isShow(preview) ? failedView(preview) : undefined
  const isSubscribed = useIsSubscribed(found?.sourceKey)
  const [isToggleOn, setIsToggleOn] = useState(true)
  const clip = useClipboardShow()
  const isClipSubscribed = useIsSubscribed(clip?.sourceKey)

  const chart = useChart(studied)
  const [isFiltering, setIsFiltering] = useState(params.overlay === 'filter')
  const [isChoosingLang, setIsChoosingLang] = useState(false)
  const gated = useGated()
  const hasBooksOpen = useBooksSheet(({ isOpen }) => isOpen)
  useRestoreBooks(requested !== null)
  const localCount = useLocalItems().length

  function show(code: AddCode): void {
    setIsFiltering(code === 'H50h')
    if (code !== 'H50') return
    check.setLink(null)
    setIsToggleOn(true)
  }

  async function subscribe(): Promise<void> {
    const key = found && (await subscribeTo(found))
    if (key && view?.toggle) setSourcePref(key, 'prepare', isToggleOn)
  }

  function toggle(): void {
    setIsToggleOn(!isToggleOn)
    if (found && isSubscribed) setSourcePref(found.sourceKey, 'prepare', !isToggleOn)
  }

  const home = isFiltering ? 'H50h' : 'H50'
  return (
    <AddPage
      code={preview ? CODE_OF_KIND[preview.kind] : home}
      requested={requested}
      onSwitch={show}
      home={{
        onSearch: () => go('H04', { country: chart.pickedRegion }),
        clip: clip && clipView(clip),
        isClipSubscribed,
        onSubscribeClip: () => clip && void subscribeTo(clip),
        importOptions: [
          {
            icon: 'file',
            label: '从小宇宙、Pocket Casts 等导入',
            tap: {
              k: 'import',
              onPress: gated({ kind: 'import' }, () => void pickAndImportOpml()),
            },
          },
          {
            icon: 'folder',
            label: LOCAL_TEXT.importRow,
            tap: {
              k: 'folder',
              onPress: gated({ kind: 'localFolder' }, () => void importFiles()),
            },
          },
          ...(localCount > 0
            ? [
                {
                  icon: 'video' as const,
                  label: `${LOCAL_TEXT.title} · ${localCount} 个`,
                  tap: { labelOverride: LOCAL_TEXT.title, onPress: openLocalFolder },
                },
              ]
            : []),
        ],
        onBooks: useBooksSheet.getState().show,
        chart: chart.hasChart ? { ...chart, title: '播客排行榜' } : null,
        chartLang: { label: studyLangName(chart.lang), onOpen: () => setIsChoosingLang(true) },
        children: <YoutubeChannels studied={studied} onPick={check.setLink} />,
      }}
      genres={chart.genres}
      onPickGenre={genre => {
        chart.setGenre(genre)
        setIsFiltering(false)
      }}
      result={link === null ? null : { link, show: view, failure }}
      subscription={{
        isFromHome: link !== params.link,
        isSubscribed,
        onSubscribe: () => void subscribe(),
        isToggleOn,
        onToggle: toggle,
        isRetrying: check.isRunning,
        onRetry: check.retry,
      }}
    >
      {hasBooksOpen && <BooksSheet />}
      {isChoosingLang && (
        <PodcastLangSheet
          value={chart.lang}
          study={studied}
          onPick={chart.setLang}
          onClose={() => setIsChoosingLang(false)}
        />
      )}
    </AddPage>
  )
}

const openLocalFolder = () => go('H70', { id: LOCAL_SOURCE })

async function importFiles(): Promise<void> {
  if ((await pickAndImport()) > 0) openLocalFolder()
}
