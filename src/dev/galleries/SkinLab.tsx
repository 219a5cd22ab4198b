import { useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { artOf } from '@/design/art/art-spec'
import { SourceArt } from '@/design/art/SourceArt'
import { TaText } from '@/design/text/TaText'
import { typo } from '@/design/text/typo'
import { useTheme } from '@/design/theme'
import { OverlayPageCode } from '@/nav/page-code'
import { useTip } from '@/nav/tip-store'
import { StorageGate } from '@/shell/start/StorageGate'
import { HelpButton } from '@/ui/kit/help-button'
import {
  FrostPill,
  OverTabs,
  RoundButton,
  SkinChip,
  SkinGroup,
  SkinSegmented,
  SkinTitle,
} from '@/ui/skin/frost-kit'
import {
  BottomBlur,
  Frost,
  PageBackdrop,
  SKIN_RADIUS,
  Tinted,
  TONE_CARD,
  TONE_MINI,
  TONE_ROW,
} from '@/ui/skin/surfaces'

const COVERS = ['orange', 'blue', 'green', 'pink', 'wide'].map(
  name => `https://picture.example/${name}.png`,
)

/** All frosted components on one page. */
export const SkinLab = () => (
  <StorageGate>
    <SkinPage />
  </StorageGate>
)

function SkinPage() {
  const { name } = useTheme()
  const tip = useTip(state => state.tip)
  const [segment, setSegment] = useState(0)
  const [on, setOn] = useState(true)
  const [isOpen, setIsOpen] = useState(false)
  return (
    <OverlayPageCode value="H42">
      <View style={styles.page}>
        <PageBackdrop mist={[...COVERS, ...COVERS, ...COVERS]} />
        <ScrollView contentContainerStyle={styles.content}>
          <View style={styles.row}>
            <RoundButton icon="back" tap={{ labelOverride: '返回' }} />
            <View style={styles.grow} />
            <RoundButton icon="more" tap={{ labelOverride: '更多' }} />
          </View>
          <SkinTitle text="收藏" />
          <SkinSegmented
            style={styles.inset}
            accessibilityLabel="分段"
            value={segment}
            options={[
              {
                label: '句子',
                count: 12,
                where: { icon: 'whereAccount', label: '跟账号同步', tip: '换手机也在' },
                tap: { onPress: () => setSegment(0) },
              },
              { label: '单词', count: 0, tap: { onPress: () => setSegment(1) } },
              { label: '片段', tap: { onPress: () => setSegment(2) } },
            ]}
          />
          <View style={[styles.row, styles.inset]}>
            <SkinChip on={on} label="全部" count={128} tap={{ onPress: () => setOn(!on) }} />
            <SkinChip on={!on} label="缩约" count={0} dot="shukuyaku" tap={{}} />
            <SkinChip on={false} label="关西" dot="kansai" tap={{}} />
          </View>
          <View style={[styles.row, styles.inset]}>
            <FrostPill big icon="plus" label="新建" tap={{ onPress: () => setIsOpen(true) }} />
            <FrostPill icon="shareCard" label="做卡片" tap={{}} />
            <FrostPill disabled icon="play" label="播放" tap={{}} />
          </View>
          <SkinGroup accessibilityLabel="一组">
            {['自动暂停', '遮中文'].map(label => (
              <View key={label} style={[styles.row, styles.groupRow]}>
                <TaText style={{ ...typo.body, color: 'skin.text' }}>{label}</TaText>
                <HelpButton skin size={22} tip={`${label}的说明`} tap={{ labelOverride: '说明' }} />
                <View style={styles.grow} />
                <HelpButton placement="end" tip="末尾" tap={{ labelOverride: `${label}末尾` }} />
              </View>
            ))}
          </SkinGroup>
          {COVERS.map((uri, index) => (
            <Tinted
              key={uri}
              uri={uri}
              testID={`tinted.${index}`}
              dir={index % 2 ? 'v' : 'h'}
              tone={[TONE_CARD, TONE_ROW, TONE_MINI][index % 3]}
              radius={SKIN_RADIUS.card}
              style={[styles.row, styles.inset, styles.tile]}
            >
              <SourceArt {...artOf({ uri }, 52)} />
              <TaText style={{ ...typo.body, color: 'skin.text' }}>封面的颜色</TaText>
            </Tinted>
          ))}
          <Frost radius={SKIN_RADIUS.card} style={[styles.inset, styles.tile]}>
            <TaText style={{ ...typo.body, color: 'skin.text' }}>{`磨砂 · ${name}`}</TaText>
          </Frost>
          <Tinted uri={null} radius={SKIN_RADIUS.card} style={[styles.inset, styles.tile]}>
            <TaText style={{ ...typo.body, color: 'skin.text' }}>没有封面</TaText>
          </Tinted>
          <HelpButton skin tip="单独一个" tap={{ labelOverride: '单独说明' }} />
          <TaText testID="tip" style={{ ...typo.num12, color: 'skin.text2' }} raw>
            {tip ? `${tip.text} ${Math.round(tip.anchor.x)} ${Math.round(tip.anchor.width)}` : ''}
          </TaText>
        </ScrollView>
        <BottomBlur height={155} />
        <OverTabs hidden={!isOpen} onClose={() => setIsOpen(false)}>
          <View style={styles.sheet}>
            <Frost radius={SKIN_RADIUS.bigCard} style={styles.tile} testID="over-tabs">
              <TaText style={{ ...typo.body, color: 'skin.text' }}>在标签栏上面</TaText>
            </Frost>
          </View>
        </OverTabs>
      </View>
    </OverlayPageCode>
  )
}

const styles = StyleSheet.create({
  page: { flex: 1, overflow: 'hidden' },
  content: { paddingTop: 20, paddingBottom: 160, gap: 14 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  inset: { marginHorizontal: 16 },
  grow: { flex: 1 },
  groupRow: { height: 48, paddingHorizontal: 16, gap: 0 },
  tile: { padding: 12 },
  sheet: { flex: 1, justifyContent: 'flex-end', padding: 16 },
})
