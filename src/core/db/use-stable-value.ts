import { useRef } from 'react'
import { shareDeep } from './share-deep'

/** Recomputes a value when `inputs` change. Its unchanged parts stay identical (`===`). */
export function useStableValue<T>(inputs: readonly unknown[], make: () => T): T {
  const last = useRef<{ inputs: readonly unknown[]; value: T }>(undefined)
  if (!last.current?.inputs.every((input, i) => Object.is(input, inputs[i]))) {
    last.current = { inputs, value: shareDeep(last.current?.value, make()) }
  }
  return last.current.value
}
