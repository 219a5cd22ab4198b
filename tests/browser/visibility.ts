import type { Page } from './test'

/** Pretends that the page is hidden or visible again. Playwright keeps every page visible. */
export const setVisibility = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate(state => {
    Object.defineProperties(document, {
      visibilityState: { value: state, configurable: true },
      hidden: { value: state === 'hidden', configurable: true },
    })
    document.dispatchEvent(new Event('visibilitychange'))
  }, state)
