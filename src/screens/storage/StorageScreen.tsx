import { type ComponentProps, useState } from 'react'
import { StyleSheet } from 'react-native'
import { bookCacheUsage, clearBookCache } from '@/books/cache'
import { db } from '@/core/db/open'
import { sizeText } from '@/core/labels'
import { logReason } from '@/core/net/net-error'
import { useSettings } from '@/core/settings/settings'
import { sceneNow } from '@/core/state/frozen'
import { layout } from '@/design/tokens'
import { clearDownloads, trimNow } from '@/downloads/audio-downloader'
import { overCap } from '@/downloads/trim'
import { useRequestedCode } from '@/nav/page-code'
import { clearSpeechCache, speechCacheUsage } from '@/translate/speech/word-audio'
import { MoreMenu } from '@/ui/kit/overlays/more-menu'
import { Question } from '@/ui/kit/overlays/question'
import { Panel } from '@/ui/kit/panel'
import { BottomFade, Screen } from '@/ui/kit/screen'
import { Segmented } from '@/ui/kit/segmented'
import { SettingRow } from '@/ui/kit/settings-rows'
import { IconButton, TopBar } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import { toggleSetting } from '../settings/model/settings-actions'
import { CacheRow, useCache } from './CacheRow'
import { StorageBar, StorageLegendRow } from './StorageBar'
import { type StorageView, useStorageView } from './storage-view'

const SPEECH_CACHE = { usage: speechCacheUsage, clear: clearSpeechCache }
const BOOK_CACHE = { usage: bookCacheUsage, clear: clearBookCache }
const CAPS_GB = [2, 5, 10, 20]

/** Asked before something is deleted. */
type Asked = Omit<ComponentProps<typeof Question>, 'onClose'>

/** What the app takes of the device, and how much of that may stay. */
export function StorageScreen() {
  const requested = useRequestedCode('storage')
  const speech = useCache(SPEECH_CACHE)
  const books = useCache(BOOK_CACHE)
  const cached = (speech.usage?.bytes ?? 0) + (books.usage?.bytes ?? 0)
  const { total, parts, downloads } = useStorageView(cached)
  const [menuOpen, setMenuOpen] = useState(false)
  const [question, setQuestion] = useState<Asked | null>(null)
  return (
    <CodeGate code="H16" requested={requested}>
      <Screen
        code="H16"
        bottomInset={layout.barRoom}
        chrome={<BottomFade height={layout.barRoom} />}
      >
        <TopBar
          divider
          left={<IconButton icon="back" tap={{ k: 'back' }} />}
          title={{ text: '存储', variant: 'compact' }}
          right={
            downloads.count > 0 && (
              <IconButton
                icon="more"
                tap={{ labelOverride: '更多', onPress: () => setMenuOpen(true) }}
              />
            )
          }
        />
        <StorageBar total={total} caption="在这台手机上" parts={parts} />
        <Panel style={styles.legend}>
          {parts.map((part, index) => (
            <StorageLegendRow key={part.label} part={part} divider={index < parts.length - 1} />
          ))}
        </Panel>
        <Panel style={styles.rules}>
          <DeleteRow />
          <CapRow last={!speech.usage && !books.usage} onAsk={setQuestion} />
          {speech.usage && (
            <CacheRow
              divider={books.usage !== null}
              icon="volume"
              label="朗读缓存"
              usage={speech.usage}
              onAsk={() => setQuestion(speechQuestion(speech))}
            />
          )}
          {books.usage && (
            <CacheRow
              icon="article"
              label="书架缓存"
              usage={books.usage}
              onAsk={() => setQuestion(booksQuestion(books))}
            />
          )}
        </Panel>
      </Screen>
      {menuOpen && downloads.count > 0 && (
        <MoreMenu
          items={[
            {
              icon: 'closeSmall',
              label: '清空离线缓存',
              run: () => setQuestion(clearQuestion(downloads)),
            },
          ]}
          onClose={() => setMenuOpen(false)}
        />
      )}
      {question && <Question {...question} onClose={() => setQuestion(null)} />}
    </CodeGate>
  )
}

const clearQuestion = ({ count, bytes }: StorageView['downloads']): Asked => ({
  title: '清空离线缓存？',
  lines: [
    `缓存在手机上的 ${count} 集音频（${sizeText(bytes)}）都会删掉。`,
    '文稿、收藏的句子、听到哪了都留着。',
  ],
  answer: '清空',
  onAnswer() {
    clearDownloads().catch(error => console.warn('[Tavolin] 离线缓存没清掉：', logReason(error)))
  },
})

const speechQuestion = ({ usage, clear }: ReturnType<typeof useCache>): Asked => ({
  title: '清除朗读缓存？',
  lines: [`读过的 ${usage?.count ?? 0} 个词的声音都会删掉，下次读要重新联网取。`],
  answer: '清除',
  onAnswer: clear,
})

const booksQuestion = ({ clear }: ReturnType<typeof useCache>): Asked => ({
  title: '清除书架缓存？',
  lines: [
    '官方书库的书目、有声书的章节和读过的正文都会删掉，下次打开要重新联网取。',
    '我的书、在读和收藏的句子都留着。',
  ],
  answer: '清除',
  onAnswer: clear,
})

function DeleteRow() {
  const on = useSettings(({ s }) => s.deleteAfterListen)
  function toggle(): void {
    toggleSetting('deleteAfterListen')
    if (!on && !sceneNow()) trimNow()
  }
  return (
    <SettingRow
      divider
      icon="data"
      label="听完删音频"
      help={{ tip: '文稿和收藏的句子都留着。', tap: { k: 'deleteAudio.help' } }}
      toggle={{ on, tap: { k: 'deleteAudio', onPress: toggle } }}
    />
  )
}

type Asking = { onAsk: (question: Asked) => void }

function CapRow({ last, onAsk }: Asking & { last: boolean }) {
  const capGb = useSettings(({ s }) => s.storageCapGb)
  function choose(gb: number): void {
    const over = sceneNow() ? 0 : overCap(db, gb)
    if (over === 0) setCap(gb)
    else
      onAsk({
        title: `存储上限调到 ${gb} GB？`,
        lines: [`超出的 ${sizeText(over)} 会先删最久没打开的音频，文稿和收藏不动。`],
        answer: `调到 ${gb} GB`,
        onAnswer: () => setCap(gb),
      })
  }
  return (
    <SettingRow
      divider={!last}
      icon="options"
      label="存储上限"
      trailing={
        <Segmented
          fit
          mono
          accessibilityLabel="存储上限"
          value={CAPS_GB.indexOf(capGb)}
          options={CAPS_GB.map(gb => ({
            label: `${gb} GB`,
            tap: { k: `cap.${gb}`, onPress: () => choose(gb) },
          }))}
        />
      }
    />
  )
}

function setCap(storageCapGb: number): void {
  useSettings.getState().set({ storageCapGb })
  if (!sceneNow()) trimNow()
}

const styles = StyleSheet.create({
  legend: { marginTop: 16 },
  rules: { marginTop: 24 },
})
