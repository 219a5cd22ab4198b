import { useState } from 'react'
import { Keyboard } from 'react-native'
import { convertTyped, type TypedResult, typedPlaceholder } from '@/clips/typed-lookup'
import { TextField } from '@/ui/kit/text-fields'

/** Takes a word to look up, or a text to read. */
export function TypedInput({ onResult }: { onResult: (result: TypedResult) => void }) {
  const [text, setText] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  const [label] = useState(typedPlaceholder)

  async function submit(): Promise<void> {
    if (isBusy || text.trim() === '') return
    setIsBusy(true)
    Keyboard.dismiss()
    try {
      const result = await convertTyped(text)
      if (result) onResult(result)
    } finally {
      setIsBusy(false)
    }
  }
  return (
    <TextField
      hideLabel
      label={label}
      placeholder={label}
      value={text}
      onChangeText={setText}
      returnKeyType="search"
      autoComplete="off"
      textContentType="none"
      onSubmitEditing={() => void submit()}
    />
  )
}
