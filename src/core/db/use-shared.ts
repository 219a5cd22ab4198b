import { useRef } from 'react'
import { shareDeep } from './share-deep'

/** Makes a value anew for other `inputs`, and hands out its unchanged parts as they were. */
export function useShared<T>(inputs: readonly unknown[], make: () => T): T {
  const last = useRef<{ inputs: readonly unknown[]; value: T }>(undefined)
  if (!last.current?.inputs.every((input, i) => Object.is(input, inputs[i]))) {
    last.current = { inputs, value: shareDeep(last.current?.value, make()) }
  }
  return last.current.value
}
