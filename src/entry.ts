// The order matters. The first minute is traced from its very start, and the app begins to open while
// the rest of its code is read. The phone may start the app for its background task alone, which
// comes with the rest of the app and has to be known by then.
import '@/shell/start/older-browsers'
import '@/shell/start/startup-trace'
import '@/shell/start/warm-up'
import '@/shell/rest/load-rest'
import 'expo-router/entry'
