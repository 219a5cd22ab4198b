import type { ComponentType } from 'react'

// With an import, the designed scenes would be in every build.
const FrozenEntry: ComponentType | null =
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('@/dev/scenes/FrozenEntry').FrozenEntry : null

export default FrozenEntry
