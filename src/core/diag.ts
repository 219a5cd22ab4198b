/** On in builds made with EXPO_PUBLIC_DIAG=1, which users never get. */
export const showDiag = process.env.EXPO_PUBLIC_DIAG === '1'
