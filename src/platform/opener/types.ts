export type Opener = {
  /**
   * Opens a web or mail address outside the app. False when nothing opened; every other kind of
   * address is refused, since addresses come from feeds and pages.
   */
  open(address: string): Promise<boolean>
}

export const isWebAddress = (address: string) => /^https?:\/\//i.test(address)
export const isMailAddress = (address: string) => /^mailto:/i.test(address)
