import type { View } from 'react-native'

/** What is drawn of a transcript, by the lines' indexes; for who has to know where a line lies. */
export const lineViews = new Map<number, View>()
