export type Fonts = {
  /** Makes the app's own faces known by their names. Texts may be drawn before. */
  register(): void
}
