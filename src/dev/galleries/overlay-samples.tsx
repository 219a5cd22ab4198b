import { type ComponentType, useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { SHOWS } from '@/registry/samples'
import { Button } from '@/ui/kit/buttons'
import { AlertDialog } from '@/ui/kit/overlays/alert-dialog'
import { BottomSheet, ConfirmSheet } from '@/ui/kit/overlays/bottom-sheet'
import { ContextMenu } from '@/ui/kit/overlays/context-menu'
import { NameSheet } from '@/ui/kit/overlays/name-sheet'
import { Popover } from '@/ui/kit/overlays/popover'
import { Panel } from '@/ui/kit/panel'
import { Slider } from '@/ui/kit/slider'
import { toListRuns } from '@/ui/transcript/hits'
import { TranscriptRow } from '@/ui/transcript/TranscriptRow'
import { SHOWCASE } from './demo-world'

export type Closing = { onClose: () => void }

const closedBy = (onPress: () => void) => ({ chromeID: 'gallery.backdrop', onPress })

const Heading = ({ text }: { text: string }) => (
  <TaText style={{ family: 'cn', size: 18, weight: 700, color: 'text' }}>{text}</TaText>
)

function PlainSheet({ onClose }: Closing) {
  const [size, setSize] = useState(0.4)
  const [isAsking, setIsAsking] = useState(false)
  return (
    <>
      <BottomSheet
        testID="gallery.sheet"
        scrimTap={closedBy(onClose)}
        contentStyle={styles.sheet}
        accessibilityLabel="外观"
      >
        <Heading text="外观" />
        <Slider label="字号" value={size} onChange={setSize} ends={['小', '大']} />
        <Button
          full
          variant="primary"
          height={48}
          label="退订"
          tap={{ onPress: () => setIsAsking(true) }}
        />
      </BottomSheet>
      {isAsking && <Question onClose={() => setIsAsking(false)} />}
    </>
  )
}

const LINES = Array.from({ length: 40 }, (_, index) => `第 ${index + 1} 个口语点`)

const MenuSheet = ({ onClose }: Closing) => (
  <BottomSheet variant="menu" scrimTap={closedBy(onClose)}>
    {LINES.slice(0, 4).map(line => (
      <TextRow key={line} text={line} />
    ))}
  </BottomSheet>
)

const ListSheet = ({ onClose }: Closing) => (
  <BottomSheet
    variant="list"
    topInset={120}
    scrimTap={closedBy(onClose)}
    header={
      <View style={styles.textRow}>
        <Heading text="全部口语点" />
      </View>
    }
  >
    <ScrollView>
      {LINES.map(line => (
        <TextRow key={line} text={line} />
      ))}
    </ScrollView>
  </BottomSheet>
)

const FixedSheet = ({ onClose }: Closing) => (
  <BottomSheet plain screen="H29" scrimTap={closedBy(onClose)} contentStyle={styles.sheet}>
    <Heading text="拖不动" />
  </BottomSheet>
)

const StayingSheet = ({ onClose }: Closing) => (
  <BottomSheet testID="gallery.sheet" scrimTap={{}} contentStyle={styles.sheet}>
    <Heading text="只能点按钮" />
    <Button full variant="primary" height={48} label="知道了" tap={{ onPress: onClose }} />
  </BottomSheet>
)

const TextRow = ({ text }: { text: string }) => (
  <View style={styles.textRow}>
    <TaText style={{ ...typo.body, color: 'text' }}>{text}</TaText>
  </View>
)

export const Question = ({ onClose }: Closing) => (
  <ConfirmSheet
    title={`退订「${SHOWS.tonari}」？`}
    titleJp={SHOWS.tonari}
    lines={['不再收新的一集；已下载的 3 集会删掉。', '收的句子还留在收藏里。']}
    cancel={{ tap: { onPress: onClose } }}
    confirm={{ label: '退订', tap: { onPress: onClose } }}
    scrimTap={closedBy(onClose)}
  />
)

export const LineMenu = ({ onClose }: Closing) => (
  <ContextMenu
    title={SHOWCASE.text}
    preview={
      <Panel style={styles.preview}>
        <TranscriptRow no="086" time="12:48" runs={toListRuns(SHOWCASE, 'list')} divider={false} />
      </Panel>
    }
    previewTop={236}
    menuTop={304}
    scrimTap={closedBy(onClose)}
    items={[
      { label: '看讲解', icon: 'explain', tap: { onPress: onClose } },
      { label: '复制日文', icon: 'copy', tap: { onPress: onClose } },
      { label: '这里不对', icon: 'flag', groupStart: true, tap: { onPress: onClose } },
    ]}
  />
)

const NewName = ({ onClose }: Closing) => (
  <NameSheet title="新建播放列表" label="名字" initial="" onSubmit={onClose} onClose={onClose} />
)

export const StopQuestion = ({ onClose, isGrave }: Closing & { isGrave?: boolean }) => (
  <AlertDialog
    icon={isGrave ? 'waiting' : undefined}
    title="停止转写？"
    message="这集就没有文稿和讲解。已转好的 63% 留着，之后在单集页能接着转。"
    actions={[
      { label: '继续转写', bold: true, tap: { onPress: onClose } },
      { label: '停止', destructive: isGrave, tap: { onPress: onClose } },
    ]}
  />
)

const LongAnswers = ({ onClose }: Closing) => (
  <AlertDialog
    title="Stop transcribing?"
    actions={[
      { label: 'Keep transcribing', bold: true, tap: { onPress: onClose } },
      { label: 'Stop', tap: { onPress: onClose } },
    ]}
  />
)

const Choices = ({ onClose }: Closing) => (
  <Popover bottom={40} onClose={onClose} accessibilityLabel="保留多久">
    <Heading text="保留多久" />
    <Button full variant="selected" height={36} label="听完就删" tap={{ onPress: onClose }} />
    <Button full variant="outline" height={36} label="一直留着" tap={{ onPress: onClose }} />
  </Popover>
)

export const OVERLAYS: Record<string, ComponentType<Closing>> = {
  sheet: PlainSheet,
  'menu sheet': MenuSheet,
  'list sheet': ListSheet,
  'fixed sheet': FixedSheet,
  'sheet without a way out': StayingSheet,
  question: Question,
  'context menu': LineMenu,
  name: NewName,
  alert: props => <StopQuestion isGrave {...props} />,
  'long answers': LongAnswers,
  popover: Choices,
}

const styles = StyleSheet.create({
  sheet: { paddingHorizontal: 20, paddingBottom: 40, gap: 16 },
  preview: { marginHorizontal: 0, borderWidth: 0 },
  textRow: { paddingHorizontal: 20, paddingVertical: 10 },
})
