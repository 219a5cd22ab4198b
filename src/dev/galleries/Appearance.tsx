import { type ReactNode, useState } from 'react'
import { StyleSheet } from 'react-native'
import { useSettings } from '@/core/settings/settings'
import { OverlayPageCode } from '@/nav/page-code'
import { AppearanceCard } from '@/player/chrome/sheets/AppearanceCard'
import { Button } from '@/ui/kit/buttons'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { SHOWCASE, wordsOf } from './demo-world'
import { FullBleed, GalleryPage } from './parts'

const SAMPLE_WORDS = wordsOf(SHOWCASE)
  .slice(0, 2)
  .map((word, index) => ({ ...word, state: index === 0 ? 'read' : 'current' }) as const)

const ARTICLE_LABELS = {
  brightness: '汉字亮度',
  zh: '中文行',
  zhOptions: ['关', '遮住', '读完再出', '一直显示'],
  theme: '阅读页颜色',
} as const

export function Appearance({ chips }: { chips: ReactNode }) {
  const { s, set } = useSettings()
  const [zh, setZh] = useState(3)
  const [theme, setTheme] = useState(0)
  const [isOpen, setIsOpen] = useState(false)
  const card = {
    preview: SAMPLE_WORDS,
    jpStep: { value: s.jpStep, onChange: (jpStep: number) => set({ jpStep }) },
    brightness: {
      value: s.kanjiBrightness,
      onChange: (kanjiBrightness: number) => set({ kanjiBrightness }),
    },
    zhMode: { value: zh, onChange: setZh, helpTip: '遮住：点一下看这一句，下一句再遮上。' },
    theme: { value: theme, onChange: setTheme },
    onClose: () => setIsOpen(false),
  }
  return (
    <OverlayPageCode value="H18b">
      <GalleryPage>
        {chips}
        <FullBleed>
          <AppearanceCard {...card} labels={ARTICLE_LABELS} />
        </FullBleed>
        <Button
          variant="primary"
          height={40}
          label="打开外观"
          tap={{ onPress: () => setIsOpen(true) }}
        />
      </GalleryPage>
      {isOpen && (
        <BottomSheet
          accessibilityLabel="外观"
          contentStyle={styles.sheetBody}
          scrimTap={{ chromeID: 'scrim', onPress: () => setIsOpen(false) }}
        >
          <AppearanceCard {...card} />
        </BottomSheet>
      )}
    </OverlayPageCode>
  )
}

const styles = StyleSheet.create({
  sheetBody: { minHeight: 450 },
})
