import { useRouter } from 'expo-router'
import { useMemoryNow } from './checks/memory'
import { CHECKS, GALLERIES, LABS } from './pages'
import { Action, Line, PlainPage } from './plain'

const TITLES: Readonly<Record<string, string>> = {
  screens: '屏幕目录',
  calib: '文字标定',
  gallery: '零件样板',
}

const titled = (pages: object) =>
  Object.keys(pages).map(page => ({ page, title: CHECKS[page]?.title ?? TITLES[page] ?? page }))

const GROUPS = [
  { name: '在这台设备上试一遍', pages: titled(CHECKS) },
  { name: '给人看的样板', pages: titled(GALLERIES) },
  { name: '给浏览器测试用的', pages: titled(LABS) },
]

export function DevIndex() {
  const router = useRouter()
  const memory = useMemoryNow()
  return (
    <PlainPage title="诊断">
      <Line text={`内存：${memory}`} />
      {GROUPS.flatMap(({ name, pages }) => [
        <Line key={name} role="heading" tone="text2" text={name} />,
        ...pages.map(({ page, title }) => (
          <Action
            key={page}
            role="link"
            label={title}
            onPress={() => router.push(`/dev/${page}`)}
          />
        )),
      ])}
    </PlainPage>
  )
}
