import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useFrozenStore } from '@/core/state/frozen'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { OverlayPageCode } from '@/nav/page-code'
import { Button, TextButton } from '@/ui/kit/buttons'
import { DeckSkin, DeckTint } from '@/ui/kit/deck-look'
import { HScroll } from '@/ui/kit/h-scroll'
import { NoticeCard } from '@/ui/kit/overlays/notice-card'
import { Panel, RowDivider, SectionHeader } from '@/ui/kit/panel'
import { BottomFade, DockFade, Screen } from '@/ui/kit/screen'
import { BackLabel, IconButton, LargeTitle, TopBar, TranscriptToggle } from '@/ui/kit/top-bar'
import { Chips, FullBleed } from './parts'

const SHOW = '関西弁の散歩道'
const NOTHING = {}

const SECTIONS = { bars: Bars, buttons: Buttons, panels: Panels, notices: Notices }

/** Page frames in their rarer states. */
export function Frames() {
  const [shown, setShown] = useState<keyof typeof SECTIONS>('bars')
  const [y, setY] = useState(0)
  const { frozen, set } = useFrozenStore()
  const Section = SECTIONS[shown]
  return (
    <OverlayPageCode value="H01">
      <Screen
        code="H01"
        bottomInset={160}
        contentOffsetY={60}
        onScrollY={setY}
        chrome={
          <>
            <BottomFade height={120} />
            <View style={styles.dock}>
              <DockFade />
              <TaText raw style={{ ...typo.num12, color: 'text2' }}>
                {`scrolled ${Math.round(y)}`}
              </TaText>
            </View>
          </>
        }
      >
        <View style={styles.page}>
          <Chips
            names={[...Object.keys(SECTIONS), 'frozen']}
            on={[shown, frozen ? 'frozen' : '']}
            onPress={name =>
              name === 'frozen' ? set(!frozen) : setShown(name as keyof typeof SECTIONS)
            }
          />
          <Section />
        </View>
      </Screen>
    </OverlayPageCode>
  )
}

function Bars() {
  const [taps, setTaps] = useState(0)
  return (
    <FullBleed>
      <TopBar
        left={<IconButton icon="chevronDown" tap={{ labelOverride: '收起' }} />}
        title={{ text: '速刷口语点', variant: 'quick', icon: 'quick', sub: '关西腔 · 3 / 12' }}
        right={<IconButton icon="filter" tap={{ labelOverride: '筛选' }} />}
      />
      <TopBar
        left={<IconButton icon="back" tap={{ labelOverride: '返回' }} />}
        title={{
          text: `${SHOW} ${taps}`,
          variant: 'compact',
          lang: 'ja',
          icon: 'headphones',
          tap: { onPress: () => setTaps(taps + 1) },
        }}
        right={<TranscriptToggle state="disabled" tap={{ labelOverride: '没有文稿' }} />}
      />
      <TopBar
        left={<BackLabel label="とても長い番組名なので途中で切れてしまう番組" tap={NOTHING} />}
        right={<IconButton icon="more" tap={{ labelOverride: '更多' }} />}
      />
      <TopBar title={{ text: '一个长到两百点放不下、只好换行的标题', variant: 'compact' }} />
      <TopBar title={{ text: '一个长到两百点放不下、只好省略的标题', variant: 'modal' }} />
      <DeckSkin value={true}>
        <TopBar right={<TranscriptToggle state="off" tap={{ labelOverride: '播放器里' }} />} />
      </DeckSkin>
      <LargeTitle text="订阅" demo style={styles.below} />
    </FullBleed>
  )
}

function Buttons() {
  return (
    <>
      <View style={styles.row}>
        <Button variant="outline" mono height={30} label="2 GB" tap={NOTHING} />
        <TextButton icon="more" tap={{ labelOverride: '更多' }} />
      </View>
      <View style={styles.sharedRow}>
        <Button flex variant="outline" height={48} label="取消" tap={NOTHING} />
        <Button flex variant="primary" height={48} label="长到半行放不下的按钮名" tap={NOTHING} />
      </View>
    </>
  )
}

function Panels() {
  const text = <TaText style={{ ...typo.body, color: 'text' }}>里面的字</TaText>
  return (
    <>
      <SectionHeader
        demo
        title="继续听"
        count={3}
        trailing={<TextButton label="全部" iconAfter="chev" tap={NOTHING} />}
      />
      <SectionHeader title="稍后" count={0} align="baseline" trailing={text} />
      <FullBleed>
        <Panel accessibilityLabel="一组行">
          <View style={styles.strip} />
          <RowDivider tone="line" />
          <View style={styles.strip} />
        </Panel>
      </FullBleed>
      <FullBleed>
        <Panel flatTop padding={[8, 12]}>
          {text}
        </Panel>
      </FullBleed>
      {[undefined, '#2F6BFF'].map(tint => (
        <FullBleed key={tint ?? 'none'}>
          <DeckSkin value={true}>
            <DeckTint value={tint}>
              <Panel padding={16}>{text}</Panel>
            </DeckTint>
          </DeckSkin>
        </FullBleed>
      ))}
      <FullBleed>
        <HScroll contentStyle={styles.scrolled}>
          {Array.from({ length: 12 }, (_, index) => (
            <Button
              key={index.toString()}
              variant="outline"
              height={32}
              label={`第 ${index + 1} 个`}
              tap={NOTHING}
            />
          ))}
        </HScroll>
      </FullBleed>
    </>
  )
}

function Notices() {
  const action = <Button variant="outline" height={32} label="去看看" tap={NOTHING} />
  return (
    <>
      <NoticeCard
        demo
        layout="row"
        icon="account"
        title="登录后，收藏换手机也在"
        body="现在只存在这台手机上"
        action={action}
      />
      <NoticeCard
        icon="waiting"
        title="这个链接里没有订阅源"
        body="换成节目主页的地址再试一次"
        action={action}
      />
      <NoticeCard layout="empty" icon="done" title="都看完了" body="这里看不到" />
    </>
  )
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 16, gap: 24 },
  dock: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 40, alignItems: 'center' },
  below: { marginTop: 16 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  sharedRow: { flexDirection: 'row', gap: 12 },
  strip: { height: 40 },
  scrolled: { gap: 8, paddingHorizontal: 16 },
})
