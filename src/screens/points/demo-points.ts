import { patchDemo } from '@/core/state/demo'

export function setDemoKnown(key: string, known: boolean): void {
  patchDemo(world => {
    world.known = world.known.filter(row => row.kind !== 'point' || row.key !== key)
    if (known) world.known.push({ key, kind: 'point', at: new Date().toISOString() })
  })
}
