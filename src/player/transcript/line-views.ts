import type { View } from 'react-native'

/** The mounted rows of a transcript by line index, for measuring where a line is on the screen. */
export const lineViews = new Map<number, View>()
