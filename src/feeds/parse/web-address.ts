/** The address when it leads to the web; other schemes and relative paths are of no use here. */
export const webAddress = (address: string | undefined): string | undefined =>
  address !== undefined && /^https?:\/\//i.test(address) ? address : undefined
