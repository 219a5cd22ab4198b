export type Device = {
  /**
   * Name by which the owner recognises the device in a list, such as "Pixel 9". Empty if unknown.
   */
  name: string
}
