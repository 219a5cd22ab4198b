import { useLocalSearchParams } from 'expo-router'
import type { ComponentType } from 'react'
import { Text } from 'react-native'
import { LibraryLab } from './LibraryLab'
import { PlatformLab } from './PlatformLab'
import { TextLinesLab } from './TextLinesLab'
import { TokenizerLab } from './TokenizerLab'
import { UiLangLab } from './UiLangLab'

const PAGES: Record<string, ComponentType> = {
  library: LibraryLab,
  platform: PlatformLab,
  'text-lines': TextLinesLab,
  tokenizer: TokenizerLab,
  'ui-lang': UiLangLab,
}

export function DevPage() {
  const { page } = useLocalSearchParams<{ page: string }>()
  const Page = PAGES[page]
  return Page ? <Page /> : <Text>No such page: {page}</Text>
}
