import { router } from 'expo-router'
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

/** Galleries with a page of their own. */
const PAGES = ['icons-and-art', 'skin']

/** What the app's look is made of. */
export function Gallery() {
  const [shown, setShown] = useState('styles')
  const Section = SECTIONS[shown]!
  return (
    <GalleryPage>
      <Chips names={Object.keys(SECTIONS)} on={[shown]} onPress={setShown} />
      <Chips names={PAGES} on={[]} onPress={page => router.push(`/dev/${page}`)} />
      <Section />
    </GalleryPage>
  )
}
