import { isMailAddress, isWebAddress, type Opener } from './types'

export const opener: Opener = {
  async open(address) {
    if (isMailAddress(address)) {
      // Opens the mail program; the page stays.
      location.assign(address)
      return true
    }
    if (!isWebAddress(address) || !URL.canParse(address)) return false
    // With "noopener", the browser wouldn't reveal whether it blocked the tab. The new page hasn't
    // started yet, so it never sees the opener.
    const tab = window.open(address, '_blank')
    if (!tab) return false
    tab.opener = null
    return true
  },
}
