import { Text } from 'react-native'
import { usePageParams } from '@/nav/page-params'
import { CheckPage } from './checks/CheckPage'
import { DevIndex } from './DevIndex'
import { CHECKS, GALLERIES, LABS, STILLS } from './pages'

export function DevPage() {
  const { name } = usePageParams()
  if (!name) return <DevIndex />
  const check = CHECKS[name]
  if (check) return <CheckPage key={name} check={check} />
  const Page = { ...GALLERIES, ...LABS, ...STILLS }[name]
  return Page ? <Page /> : <Text>No such page: {name}</Text>
}
