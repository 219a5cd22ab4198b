import { Text } from 'react-native'
export function Opening() {
  return <Text>Tavolin</Text>
}
