import type { ComponentType } from 'react'

// With an import, the developer pages would be in every build.
const DevPage: ComponentType | null =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('@/dev/DevPage').DevPage : null

export default DevPage
