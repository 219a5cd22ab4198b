import { type ComponentType, useState } from 'react'
import { Colours } from './Colours'
import { Lines } from './Lines'
import { Chips, GalleryPage } from './parts'
import { Sentences } from './Sentences'
import { TextStyles } from './TextStyles'

const SECTIONS: Record<string, ComponentType> = {
  styles: TextStyles,
  colours: Colours,
  lines: Lines,
  sentences: Sentences,
}

/** The app's design tokens, by section. */
export function DesignTokens() {
  const [shown, setShown] = useState('styles')
  const Shown = SECTIONS[shown]!
  return (
    <GalleryPage>
      <Chips names={Object.keys(SECTIONS)} on={[shown]} onPress={setShown} />
      <Shown />
    </GalleryPage>
  )
}
