export type Device = {
  /** By which its owner recognises it in a list, such as "Pixel 9"; empty when unknown. */
  name: string
}
