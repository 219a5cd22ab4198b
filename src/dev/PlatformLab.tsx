import { Text } from 'react-native'

/** The platform layer as the browser tests call it, by `page.evaluate`. */
const platform = {}

export type PlatformLabApi = typeof platform

declare global {
  var lab: PlatformLabApi
}

globalThis.lab = platform

export function PlatformLab() {
  return <Text testID="lab-ready">The platform layer is at globalThis.lab.</Text>
}
