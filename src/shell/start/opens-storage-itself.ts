/** Whether a page opens the user's data itself, as some developer pages do. */
export const opensStorageItself: (pathname: string) => boolean =
  // `require`, because an `import` would put the developer pages into every build.
  process.env.EXPO_PUBLIC_DIAG === '1' ? require('@/dev/in-app').opensStorageItself : () => false
