import { useLocalSearchParams } from 'expo-router'
import type { ComponentType } from 'react'
import { Text } from 'react-native'
import { PlatformLab } from './PlatformLab'

const PAGES: Record<string, ComponentType> = {
  platform: PlatformLab,
}

export function DevPage() {
  const { page } = useLocalSearchParams<{ page: string }>()
  const Page = PAGES[page]
  return Page ? <Page /> : <Text>No such page: {page}</Text>
}
