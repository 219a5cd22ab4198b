/** Whether a page opens the user's data itself, as some developer pages do. */
export const standsAlone: (pathname: string) => boolean =
  // With an import, they would be in every build.
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('@/dev/in-app').standsAlone : () => false
