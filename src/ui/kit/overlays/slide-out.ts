import { type RefObject, useLayoutEffect, useRef } from 'react'
import { Platform, type View } from 'react-native'

/**
 * Lets a page that fills the screen slide out when it is taken away. The phone's modals do so by
 * themselves; a browser drops them at once, so a copy slides out in their place.
 */
export function useSlideOut(): RefObject<View | null> {
  const page = useRef<View>(null)
  useLayoutEffect(() => {
    if (Platform.OS !== 'web') return
    const element = page.current as unknown as HTMLElement
    return () => slideOut(element)
  }, [])
  return page
}

/** As long as React Native for Web takes to slide one in. */
const SLIDE = { duration: 250, easing: 'cubic-bezier(0.47, 0, 0.745, 0.715)' }

function slideOut(page: HTMLElement): void {
  const layer = document.createElement('div')
  layer.inert = true
  Object.assign(layer.style, { display: 'flex', position: 'fixed', inset: 0, zIndex: 9999 })
  // Closed, so that nobody finds the copy in place of a sheet that opens meanwhile.
  const root = layer.attachShadow({ mode: 'closed' })
  root.adoptedStyleSheets = [stylesOfPage()]
  root.append(page.cloneNode(true))
  document.body.append(layer)
  const copies = root.querySelectorAll('*')
  for (const [index, { scrollTop }] of [page, ...page.querySelectorAll('*')].entries()) {
    if (scrollTop) copies[index]!.scrollTop = scrollTop
  }
  layer.animate({ translate: '0 100%' }, SLIDE).finished.then(() => layer.remove())
}

function stylesOfPage(): CSSStyleSheet {
  // Sheets with an address are not ours, and may refuse to be read.
  const own = [...document.styleSheets].filter(({ href }) => !href)
  const rules = own.flatMap(sheet => [...sheet.cssRules])
  const styles = new CSSStyleSheet()
  styles.replaceSync(rules.map(rule => rule.cssText).join(''))
  return styles
}
